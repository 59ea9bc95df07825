/*
 * Puts together the rules by which the packer judges the game's content. MakeRules hands over two
 * callbacks: CheckObject gets one tree of objects at a time and runs what can be judged from that
 * tree, while the other gets the whole content and runs what compares objects, tables and
 * resources with each other. Findings go to the shared packer::Content as complaints or warnings,
 * and the checks go on after them. Only CheckMessages throws, for tables of messages that are
 * missing or can't be loaded.
 */
#include "authoring/GameChecks.h"

#include <algorithm>

#include "app/GameStart.h"
#include "authoring/AnimationCheck.h"
#include "authoring/AttackCheck.h"
#include "authoring/CharacterCheck.h"
#include "authoring/EffectCheck.h"
#include "authoring/NameCheck.h"
#include "authoring/PageCheck.h"
#include "authoring/ScriptCheck.h"
#include "authoring/TableCheck.h"
#include "authoring/TwinCheck.h"
#include "battle/data/GameGlobalSettings.h"
#include "battle/effects/StatusEffects.h"
#include "battle/fighters/CloakGrass.h"
#include "battle/room/Room.h"
#include "battle/stage/RoomCommandHandler.h"
#include "battle/stage/shop/BuySelfWeapon.h"
#include "battle/stage/shop/WeaponStore.h"
#include "core/Logging.h"
#include "engine/ProjectSettings.h"
#include "engine/sound/SoundBank.h"
#include "launcher/framework/Main.h"
#include "navigation/RecastGraphLoader.h"
#include "navigation/TriangleNavMesh.h"
#include "net/messages/MessageSchema.h"
#include "net/messages/ProtoManager.h"
#include "view/scene/SceneSettings.h"

namespace authoring {
namespace {

using engine::Json;
using engine::TypeOf;

// Gives the first match in the tree, or null without one. Any further ones go unnoticed, so it
// suits only components that a tree holds once, or questions of whether there is one at all.
template <class T>
const T* FindOne(const engine::SceneObject& root) {
  const std::vector<T*> all = root.GetComponentsInChildren<T>(true);
  return all.empty() ? nullptr : all.front();
}

// Checks that the area in which `visited` notices characters has no static collider, as these receive no
// contact events.
void CheckArea(const engine::Component& visited, const engine::Component* area, packer::Content& content) {
  // `area` may be null, as a slot's reference to it can be unset. That, or an area without a
  // collider, passes without a message.
  const auto* const collider =
      area ? area->GetSceneObject().GetComponent<battle::VTColliderProxy>() : nullptr;
  if (collider && collider->IsStatic())
    content.Complain(*collider,
                     engine::Format("a {0} would never notice anybody here: leave \"IsStatic\" out",
                                    visited.GetType().GetName()));
}

// Checks the battle configurations of a scene. Each one is a variant of the battle that can be played there.
void CheckConfigurations(const battle::Room& room, packer::Content& content) {
  // A room without this child has no variants, and nothing is asked of it.
  const engine::Transform* const all = room.GetTransform().Find("BattleConfigs");
  if (!all) return;
  for (const engine::Transform* const child : all->GetChildren()) {
    const engine::SceneObject& configuration = child->GetSceneObject();
    // Each direct child is one configuration, and its placer may sit at any depth below it.
    if (!FindOne<battle::RoomPlayerPlacer>(configuration))
      content.Complain(
          room,
          engine::Format("\"BattleConfigs/{0}\" lacks a RoomPlayerPlacer, which says where players are born",
                         configuration.GetName()));
    CheckPointTwins(configuration, content);
  }
}

// Checks that each collider has a VTTransform, without which it has no position. The program positions
// simulated objects itself. It may also do so for the root of a template, hence only a warning there.
void CheckColliders(const engine::SceneObject& root, packer::Content& content) {
  // Put together once, before the loop, as NameComponents walks the whole registry.
  const std::string what = "it is nowhere without a component " +
                           NameComponents(TypeOf<Lockstep::Collision::VTTransform>()) + " beside it";
  for (const auto* const collider : root.GetComponentsInChildren<battle::VTColliderProxy>(true)) {
    // The transform has to be on the collider's own object; one on a parent doesn't count.
    const engine::SceneObject& object = collider->GetSceneObject();
    if (object.GetComponent<Lockstep::Collision::VTTransform>() ||
        object.GetComponent<battle::GameplayObject>())
      continue;
    &object == &root ? content.Warn(*collider, what) : content.Complain(*collider, what);
  }
}

// Checks that each navigation mesh can be read, and that its triangles lie beside each other.
void CheckMeshes(const engine::SceneObject& root, packer::Content& content) {
  using Lockstep::Logging::Logger;
  // The level belongs to the whole program, so it must be put back after the loop. A return from
  // inside the loop would leave it at 0 for everything that logs later.
  const uint32_t level = std::exchange(Logger::LogSeverityLevel, 0);  // a mesh logs its size and its faults
  for (const auto* const loader : root.GetComponentsInChildren<navigation::RecastGraphLoader>(true)) {
    // A loader without a mesh is no fault here; CheckWays decides whether the room needs one.
    if (!loader->recastNavMesh2) continue;
    const std::string& name = loader->recastNavMesh2->GetName();
    // Each mesh has its own try, so a damaged one is reported and the next loaders are still read.
    try {
      const navigation::TriangleNavMesh mesh(loader->recastNavMesh2->GetText());
      // One warning stands for the whole mesh: for the faulty triangles 4, 9 and 12 it names
      // triangle 4 and says that there are 3.
      if (const auto faulty = mesh.GetGraph().GetFaultyTriangles(); !faulty.empty())
        content.Warn(*loader,
                     engine::Format("\"{0}\": triangle {1} is turned over or shares an edge with several "
                                    "others; there are {2} such triangles",
                                    name, faulty.front(), faulty.size()),
                     "recastNavMesh2");
    } catch (const std::exception& error) {
      content.Complain(*loader, engine::Format("\"{0}\" is damaged: {1}", name, error.what()),
                       "recastNavMesh2");
    }
  }
  Logger::LogSeverityLevel = level;
}

// Checks that a room in which monsters may appear has a navigation graph, by which they find their way. Only
// warns if it is missing, as the server may let only food appear there.
void CheckWays(const engine::SceneObject& root, packer::Content& content) {
  const auto* const handler = FindOne<battle::RoomCommandHandler>(root);
  // Both have to be in the same tree: a handler outside a room, or a room without one, is left
  // alone.
  if (!handler || !FindOne<battle::Room>(root)) return;
  const auto loaders = root.GetComponentsInChildren<navigation::RecastGraphLoader>(true);
  // One loader with a mesh is enough. This also holds true for an empty list, so a room without
  // any loader gets the warning as well.
  if (std::ranges::none_of(loaders,
                           [](const auto* loader) { return static_cast<bool>(loader->recastNavMesh2); }))
    content.Warn(*handler,
                 "monsters that appear here can't hunt: there is no RecastGraphLoader with a recastNavMesh2");
}

// Runs for each tree on its own, so a check that has to know other trees doesn't belong here but
// in the list in MakeRules.
void CheckObject(const engine::SceneObject& root, packer::Content& content) {
  for (const auto* const character : root.GetComponentsInChildren<battle::Character>(true))
    CheckCharacter(*character, content);
  CheckAttacks(root, content);
  CheckStatusEffects(root, content);
  CheckProjectiles(root, content);
  CheckColliders(root, content);
  CheckWidgets(root, content);
  CheckMeshes(root, content);
  CheckWays(root, content);
  // Only the first room of the tree has its configurations checked.
  if (const auto* const room = FindOne<battle::Room>(root)) CheckConfigurations(*room, content);
  // Grass and stores notice characters by the collider on their own object, while a slot refers to
  // another object for that, which may be unset.
  for (const auto* const grass : root.GetComponentsInChildren<battle::CloakGrass>(true))
    CheckArea(*grass, grass, content);
  for (const auto* const store : root.GetComponentsInChildren<battle::WeaponStoreNPC>(true))
    CheckArea(*store, store, content);
  for (const auto* const slot : root.GetComponentsInChildren<battle::BuySelfWeapon>(true))
    CheckArea(*slot, slot->coliderTransform3D.Get(), content);
}

// Checks what every battle loads, whatever characters take part.
void CheckBattle(packer::Content& content) {
  const battle::Room* room = nullptr;
  const battle::GameGlobalSettings* settings = nullptr;
  // The room and the settings may be in different trees, so the whole content is searched before
  // either is judged. The first of each found is kept.
  content.ForEachObject([&](const engine::SceneObject& root) {
    if (!room) room = FindOne<battle::Room>(root);
    if (!settings) settings = FindOne<battle::GameGlobalSettings>(root);
  });
  // Content without a room holds no battle, so it needs neither attack boxes nor bots.
  if (!room) return;
  // The test for null comes first, as the other two read through `settings`. The complaint goes to
  // the room, because there may be no settings to attach it to.
  if (!settings || !settings->characterOptions.attackBoxCube || !settings->characterOptions.attackBoxSphere)
    content.Complain(*room,
                     "a battle takes attack boxes: characterOptions.attackBoxCube and attackBoxSphere in a "
                     "GameGlobalSettings of the start-up object");
  const std::vector<std::string> bots = content.GetResources(VTPackSystem::ResourceType::RobotAI);
  // The name has to match exactly; other templates of this type don't make up for it.
  if (std::ranges::count(bots, "RobotAI") == 0)
    content.Complain(*room,
                     "a battle loads the template \"RobotAI\" of the type \"RobotAI\", and there is none");
}

// Checks that the launcher has texts in each language of the game, which are in tables like "locales.en.loc".
void CheckLanguages(packer::Content& content) {
  constexpr std::string_view kFolder = "locales.", kTexts = ".loc";
  for (const packer::Content::File& file : content.GetTables()) {
    if (!file.name.starts_with(kFolder) || !file.name.ends_with(kTexts)) continue;
    const std::string_view rest = std::string_view(file.name).substr(kFolder.size());
    // The two parts can share a dot: "locales.loc" passes both tests above, yet leaves only "loc",
    // 3 characters against the 4 of ".loc". Without this line the subtraction below would wrap
    // around to a huge length and "loc" would be taken for a language.
    if (rest.size() <= kTexts.size()) continue;
    // From "locales.en.loc" the rest is "en.loc", 6 characters; without the last 4 it is "en",
    // which gives "Loc/en/launcher".
    const std::string text = engine::Format("Loc/{0}/launcher", rest.substr(0, rest.size() - kTexts.size()));
    if (!content.IsBuiltIn(text))
      content.Warn(file.path, 0,
                   engine::Format("the launcher lacks this language: there is no Resources/{0}.txt", text));
  }
}

// Works in three steps, each relying on the one before: the tables exist and have the right shape,
// they load together, and their schemas can be read. The first two throw, as there is nothing to
// go on with; the third only warns.
void CheckMessages(packer::Content& content) {
  // The order matters: the schemas further down take their names from the first two entries.
  const std::pair<const char*, engine::JsonKind> protos[] = {
      {"proto.clientProtos", engine::JsonKind::Object},
      {"proto.serverProtos", engine::JsonKind::Object},
      {"proto.dictionary", engine::JsonKind::Array},
  };
  const std::vector<packer::Content::File> tables = content.GetTables();
  // A missing table gives a null value instead of an error, which the loop below turns into a
  // message with the table's name.
  const auto read = [&](std::string_view name) {
    const auto table = std::ranges::find(tables, name, &packer::Content::File::name);
    return table == tables.end() ? Json() : Json::Parse(table->text);
  };
  for (const auto& [name, kind] : protos) {
    const Json table = read(name);
    if (table.IsNull())
      throw std::runtime_error(
          engine::Format("there is no table \"{0}\", without which no game starts", name));
    // The list above asks only for arrays and objects, so two words are enough for the message. A
    // further kind would need its own.
    if (table.Kind() != kind)
      throw std::runtime_error(engine::Format("the table \"{0}\" is no {1}", name,
                                              kind == engine::JsonKind::Array ? "list" : "JSON object"));
  }
  try {
    // Has to run before the schemas are read, as those are taken from ProtoManager's clientProtos
    // and serverProtos.
    PomeloNet::ProtoManager::LoadProtos(read);
  } catch (const std::exception& error) {
    throw std::runtime_error(engine::Format("the tables of messages, \"proto\": {0}", error.what()));
  }
  // Reading the schemas logs the fields that no message can carry. The game leaves them out.
  const std::pair<const char*, const Json&> schemas[] = {
      {protos[0].first, PomeloNet::ProtoManager::clientProtos},
      {protos[1].first, PomeloNet::ProtoManager::serverProtos},
  };
  for (const auto& [name, messages] : schemas) {
    // Must be created before the schema set, whose construction does the logging. Each round has a
    // new one, so that lines about the client's messages aren't reported under the server's table.
    const engine::LogCapture log;
    const Pomelo::Protobuf::SchemaSet read(messages);
    // The search always finds its table here, as the first loop has thrown if one was missing.
    const std::string path =
        std::ranges::find(tables, std::string_view(name), &packer::Content::File::name)->path;
    for (const auto& line : log.Lines()) content.Warn(path, 0, line.text);
  }
}

}  // namespace

packer::GameRules MakeRules() {
  // Comes before anything that looks types up, including checks that run later, such as
  // NameComponents with its walk over the registry.
  app::RegisterTypes();
  packer::GameRules rules;
  rules.needs = {
      {"ProjectSettings", &TypeOf<engine::ProjectSettings>(), true},
      {"GameManager", &TypeOf<ScriptFramework::Main>(), true},
      {"GUI", &TypeOf<engine::SceneObject>(), true},
      {"UILauncher", &TypeOf<engine::SceneObject>(), true},
      {"SoundSettings", &TypeOf<engine::SoundSettings>(), true},
      {"Managers", &TypeOf<battle::StatusEffects>(), false},
  };
  rules.scripts = {"GameMain"};
  rules.sceneSettings = &TypeOf<battle::SceneSettings>();
  rules.checkObject = &CheckObject;
  rules.check = [](packer::Content& content) {
    // Stands first, and an exception from it leaves the callback, so none of the checks below run
    // on content whose messages can't be loaded.
    CheckMessages(content);
    CheckLanguages(content);
    CheckBattle(content);
    CheckBattleTables(content);
    CheckScripts(content);
    CheckEffects(content);
    CheckLogics(content);
    CheckNames(content);
    CheckAnimations(content);
    CheckTwins(content);
  };
  return rules;
}

}  // namespace authoring
