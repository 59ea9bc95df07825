/*
 * Turns the state of the running battle into text and collects it in memory until it goes to disk.
 * WriteBattle builds the text of a tick, and DumpTick puts it behind a frame number in `sb_`,
 * which reaches its file in large blocks. Draws of random numbers gather in `UtilEx::_sb`, outside
 * this class, and go to a second file. Open must come first, as nothing is written while the
 * streams are closed, and Save before Close, which discards what is still in memory.
 */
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

// Keeps the text while the stream is closed, but drops it even after a failed write, so it doesn't
// pile up.
void WriteOut(std::ofstream& stream, std::string& text) {
  if (!stream.is_open() || text.empty()) return;
  stream << text << std::flush;
  if (!stream) engine::Log::Error("A part of the dump was not written");
  text.clear();
}

void WriteObjects(const char* title, BattleList list, std::string& text) {
  text.append(title) += '\n';
  if (!Battle::current) return;
  std::vector<BattleObjectRef> objects;
  Battle::current->GetObjects(list, objects);
  for (const BattleObjectRef& entry : objects) {
    const engine::Component* component = entry.component.Get();
    if (!component) continue;
    GuardStep(*component, [&] { entry.object->DumpBuffer(text); });
    const bool fights = list == BattleList::Players || list == BattleList::Monsters;
    if (auto* const fsm = fights ? component->GetComponent<AIBehaviors>() : nullptr) fsm->DumpBuffer(text);
    text += '\n';
  }
}

}  // namespace

bool DesyncDump::Open() {
  return Create(objectsLogStream_, "lockstep_objs_1.txt") &&
         Create(objectsRndStream_, "lockstep_rands_1.txt");
}

void DesyncDump::Save() {
  WriteOut(objectsLogStream_, sb_);
  WriteOut(objectsRndStream_, UtilEx::_sb);
}

void DesyncDump::Close() {
  objectsLogStream_.close();
  objectsRndStream_.close();
  sb_.clear();
  // Drop the trace of random draws between two battles: they differ from device to device.
  UtilEx::_sb.clear();
}

void DesyncDump::DumpTick(int32_t frameID, const std::string& battle, bool dumpRndDetails) {
  sb_ += engine::Format("- frame {0}:\n", frameID);
  if (dumpRndDetails) {
    UtilEx::_sb += engine::Format("{0}:\n", frameID);
    // Written in each call, unlike `sb_`. Draws collected before this call stand above the number
    // of the frame, not below it.
    WriteOut(objectsRndStream_, UtilEx::_sb);
  }
  sb_ += battle;
  // Text of up to 2,097,152 bytes stays in memory until a later tick or Save writes it.
  if (sb_.size() > kBlock) WriteOut(objectsLogStream_, sb_);
}

void DesyncDump::WriteBattle(std::string& text) {
  text += engine::Format("rnd={0},cnt={1}\n", UtilEx::PeekRandomValue(), UtilEx::rndCalls);
  WriteObjects("player: ", BattleList::Players, text);
  WriteObjects("monster: ", BattleList::Monsters, text);
  WriteObjects("all foods: ", BattleList::Foods, text);
  WriteObjects("projectile: ", BattleList::Projectiles, text);
  text += "VTPhysicsManager: \n";
  if (collision::VTPhysicsManager::instance) collision::VTPhysicsManager::instance->DumpBuffer(text);
  text += '\n';
}

}  // namespace battle
