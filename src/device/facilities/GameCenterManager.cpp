/*
 * Forwards requests for login, achievements and leaderboards to the phone through DeviceCalls, and
 * handles the replies in callbacks. Authenticate has to succeed first: HandleAuthenticated stores
 * the account in `user_`, and the functions that report or show something return at once while
 * `user_.authenticated` is false. Replies about progress, scores and lists are only logged; the
 * login alone is passed on to the caller.
 */
#include "device/facilities/GameCenterManager.h"

#include "device/host/DeviceCalls.h"
#include "engine/base/Log.h"

namespace device {

using device::DeviceCalls;
using engine::Json;
using engine::Log;

void LocalUser::Describe(engine::TypeBuilder<LocalUser>& type) {
  using Self = LocalUser;
  type.Properties<&Self::userName, &Self::id, &Self::underage, &Self::authenticated>();
}

void GameCenterManager::Describe(engine::TypeBuilder<GameCenterManager>& type) {
  using Self = GameCenterManager;
  // The login callback hands a LocalUser to its receiver, so that type is registered along with
  // this one.
  engine::Registry::Add<LocalUser>();
  type.Base<Component>();
  type.Methods<&Self::Authenticate, &Self::ReportProgress, &Self::ShowAchievements, &Self::ReportScore,
               &Self::HandleScoreReported, &Self::ShowLeaderboard>();
}

// Keeps only one callback. If this is called again before the reply has come, the replies to both
// requests go to the newer callback.
void GameCenterManager::Authenticate(AuthCallback callback) {
  authCallback = std::move(callback);
  // The reply may come when this object is already gone, so the function holds a Ref and tests it
  // instead of using `this`.
  DeviceCalls::Call("authenticatePlayer", Json::Object(), [self = engine::Ref(this)](const Json& reply) {
    if (self) self->HandleAuthenticated(reply);
  });
}

void GameCenterManager::HandleAuthenticated(const Json& reply) {
  const bool success = reply["success"].ToBool();
  // The account is replaced after a failed login too. `authenticated` is then false, which locks
  // the functions below again.
  user_ = {reply["userName"].ToText(), reply["id"].ToText(), reply["underage"].ToBool(), success};
  Log::Info("*** HandleAuthenticated: success = {0}", success);
  Log::Info("UserName:{0}\nUser ID:{1} \nIsUnderage: {2}", user_.userName, user_.id, user_.underage);
  if (success) {
    LoadList("loadAchievements", "*** HandleAchievementsLoaded", "*   achievement = ");
    LoadList("loadAchievementDescriptions", "*** HandleAchievementDescriptionsLoaded",
             "*   achievementDescription = ");
  }
  // Comes last, when `user_` is already set, so the callback can report a score or show a
  // leaderboard straight away.
  if (authCallback) authCallback(success, user_);
}

void GameCenterManager::LoadList(const std::string& function, const std::string& title,
                                 const std::string& item) {
  // Both texts are captured as copies, because the caller's strings may no longer exist when the
  // reply arrives.
  DeviceCalls::Call(function, Json::Object(), [title, item](const Json& reply) {
    Log::Info("{0}", title);
    // A reply without a list leaves just the title in the log.
    if (!reply["list"].IsArray()) return;
    for (const Json& entry : reply["list"].Elements()) Log::Info("{0}{1}", item, entry.ToText());
  });
}

void GameCenterManager::ReportProgress(const std::string& achievementId, double progress) {
  if (!user_.authenticated) return;
  // The reply is only logged and needs nothing from this object, so no Ref is held, unlike in
  // ReportScore.
  DeviceCalls::Call(
      "reportProgress", Json::Object({{"id", achievementId}, {"progress", progress}}),
      [](const Json& reply) { Log::Info("*** 成就进度上传: success = {0}", reply["success"].ToBool()); });
}

void GameCenterManager::ReportScore(const std::string& leaderboardId, int64_t score) {
  if (!user_.authenticated) return;
  DeviceCalls::Call("reportScore", Json::Object({{"id", leaderboardId}, {"score", score}}),
                    [self = engine::Ref(this)](const Json& reply) {
                      if (self) self->HandleScoreReported(reply["success"].ToBool());
                    });
}

void GameCenterManager::HandleScoreReported(bool success) {
  Log::Info("*** 排名积分上传: success = {0}", success);
}

void GameCenterManager::ShowAchievements() {
  if (user_.authenticated) DeviceCalls::Call("showAchievements", Json::Object());
}

void GameCenterManager::ShowLeaderboard() {
  if (user_.authenticated) DeviceCalls::Call("showLeaderboard", Json::Object());
}

}  // namespace device
