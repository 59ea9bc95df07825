/*
 * Builds the rules by which the packer judges the content of this game: objects and scripts it
 * needs, and two functions that check scenes and tables. Both functions reject by throwing a
 * `std::runtime_error` with a text for the author, and accept by returning.
 */
#include "authoring/Rules.h"

#include "app/GameStart.h"
#include "battle/effects/StatusEffects.h"
#include "battle/room/Room.h"
#include "battle/stage/RoomCommandHandler.h"
#include "engine/ProjectSettings.h"
#include "launcher/framework/Main.h"
#include "navigation/RecastGraphLoader.h"
#include "net/messages/ProtoManager.h"

namespace authoring {
namespace {

using engine::Json;
using engine::TypeOf;

template <class T>
bool Has(const engine::SceneObject& scene) {
  return !scene.GetComponentsInChildren<T>(true).empty();
}

// Only a scene with both a `Room` and a `RoomCommandHandler` is examined; others pass. One loader
// with a mesh is enough, and a loader without one counts as none.
void CheckScene(const engine::SceneObject& scene) {
  if (!Has<battle::Room>(scene) || !Has<battle::RoomCommandHandler>(scene)) return;
  for (const auto* const loader : scene.GetComponentsInChildren<navigation::RecastGraphLoader>(true)) {
    if (loader->recastNavMesh2) return;
  }
  throw std::runtime_error(
      "monsters appear here and could not hunt: there is no RecastGraphLoader with a recastNavMesh2");
}

void CheckTables(const std::function<Json(std::string_view name)>& read) {
  const std::pair<const char*, engine::JsonKind> protos[] = {
      {"proto.clientProtos", engine::JsonKind::Object},
      {"proto.serverProtos", engine::JsonKind::Object},
      {"proto.dictionary", engine::JsonKind::Array},
  };
  for (const auto& [name, kind] : protos) {
    const Json table = read(name);
    // Comes before the test of the kind, so that a missing table isn't reported as one of the
    // wrong kind.
    if (table.IsNull())
      throw std::runtime_error(
          engine::Format("there is no table \"{0}\", without which no game starts", name));
    if (table.Kind() != kind)
      throw std::runtime_error(engine::Format("the table \"{0}\" is no {1}", name,
                                              kind == engine::JsonKind::Array ? "list" : "JSON object"));
  }
  // A trial run with the game's own loader finds faults inside the tables, which the kinds above
  // don't show. Its error is wrapped to tell the author which tables it is about.
  try {
    PomeloNet::ProtoManager::LoadProtos(read);
  } catch (const std::exception& error) {
    throw std::runtime_error(engine::Format("the tables of messages, \"proto\": {0}", error.what()));
  }
}

}  // namespace

packer::GameRules MakeRules() {
  // Stays first, before the rules below refer to types through `TypeOf`.
  app::RegisterTypes();
  packer::GameRules rules;
  rules.needs = {
      {"ProjectSettings", &TypeOf<engine::ProjectSettings>(), true},
      {"GameManager", &TypeOf<ScriptFramework::Main>(), true},
      {"GUI", &TypeOf<engine::SceneObject>(), true},
      {"UILauncher", &TypeOf<engine::SceneObject>(), true},
      {"Managers", &TypeOf<battle::StatusEffects>(), false},
  };
  rules.scripts = {"GameMain"};
  rules.checkScene = &CheckScene;
  rules.checkTables = &CheckTables;
  return rules;
}

}  // namespace authoring
