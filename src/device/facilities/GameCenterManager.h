// The phone's social service, with an account, achievements and leaderboards. The object only exists on
// phones that have such a service.
#pragma once

#include "engine/Component.h"
#include "engine/base/Json.h"

namespace device {

// The player's account at the phone's social service.
struct LocalUser {
  static void Describe(engine::TypeBuilder<LocalUser>& type);
  std::string userName;
  std::string id;
  bool underage = false;
  bool authenticated = false;
};

class GameCenterManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<GameCenterManager>& type);
  using AuthCallback = engine::Delegate<void(bool success, LocalUser user)>;

  void Authenticate(AuthCallback callback);
  // The functions below do nothing until the player has logged in to the service.
  void ReportProgress(const std::string& achievementId, double progress);
  void ShowAchievements();
  void ReportScore(const std::string& leaderboardId, int64_t score);
  void HandleScoreReported(bool success);
  void ShowLeaderboard();

  AuthCallback authCallback;

 private:
  void HandleAuthenticated(const engine::Json& reply);
  void LoadList(const std::string& function, const std::string& title, const std::string& item);

  LocalUser user_;
};

}  // namespace device
