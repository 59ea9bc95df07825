#include "lockstep/loop/DesyncDump.h"

#include "collision/VTPhysicsManager.h"
#include "core/UtilExRandom.h"
#include "engine/Folders.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "lockstep/loop/StepGuard.h"
#include "lockstep/states/AIBehaviors.h"

namespace battle {
namespace {

constexpr size_t kBlock = 2'097'152;

bool Create(std::ofstream& stream, const char* name) {
  const auto path = engine::Service<engine::Folders>().persistentData / name;
  stream.clear();
  stream.open(path, std::ios::binary | std::ios::trunc);
  if (!stream) engine::Log::Error("Cannot write the dump {0}", path.string());
  return stream.is_open();
}

void WriteOut(std::ofstream& stream, std::string& text) {
  if (!stream.is_open() || text.empty()) return;
  stream << text << std::flush;
  if (!stream) engine::Log::Error("A part of the dump was not written");
  text.clear();
}

}  // namespace

bool DesyncDump::Open() {
  return Create(objectsLogStream, "lockstep_objs_1.txt") && Create(objectsRndStream, "lockstep_rands_1.txt");
}

void DesyncDump::Save() {
  WriteOut(objectsLogStream, _sb);
  WriteOut(objectsRndStream, UtilEx::_sb);
}

void DesyncDump::Close() {
  objectsLogStream.close();
  objectsRndStream.close();
  _sb.clear();
}

void DesyncDump::DumpTick(int32_t frameID, bool dumpRndDetails) {
  _sb += engine::Format("- frame {0}:\n", frameID);
  if (dumpRndDetails) {
    UtilEx::_sb += engine::Format("{0}:\n", frameID);
    WriteOut(objectsRndStream, UtilEx::_sb);
  }
  _sb += engine::Format("rnd={0},cnt={1}\n", UtilEx::PeekRandomValue(), UtilEx::rndCalls);
  DumpObjects("player: ", BattleList::Players);
  DumpObjects("monster: ", BattleList::Monsters);
  DumpObjects("all foods: ", BattleList::Foods);
  DumpObjects("projectile: ", BattleList::Projectiles);
  _sb += "VTPhysicsManager: \n";
  if (VTPhysicsManager::instance) VTPhysicsManager::instance->DumpBuffer(_sb);
  _sb += '\n';
  if (_sb.size() > kBlock) WriteOut(objectsLogStream, _sb);
}

void DesyncDump::DumpObjects(const char* title, BattleList list) {
  _sb.append(title) += '\n';
  if (!Battle::current) return;
  objects_.clear();
  Battle::current->GetObjects(list, objects_);
  for (const BattleObjectRef& entry : objects_) {
    const engine::Component* component = entry.component.Get();
    if (!component) continue;
    GuardStep(*component, [&] { entry.object->DumpBuffer(_sb); });
    const bool fights = list == BattleList::Players || list == BattleList::Monsters;
    if (auto* const fsm = fights ? component->GetComponent<AIBehaviors>() : nullptr) fsm->DumpBuffer(_sb);
    _sb += '\n';
  }
}

}  // namespace battle
