// Voice messages, and advertisements with a reward. This client doesn't have them, but scripts still call
// their functions.
#pragma once

#include "core/Single.h"
#include "engine/TypeBuilder.h"

namespace device {

struct VoiceChatHelper {
  static void Describe(engine::TypeBuilder<VoiceChatHelper>& type);
};

class ADFunctionManager {
 public:
  static void Describe(engine::TypeBuilder<ADFunctionManager>& type);
  static constexpr core::Single<ADFunctionManager> Instance{};

  engine::Delegate<void(int32_t event, bool flag, int32_t extra)> showCB;

  // ---- Nothing in the program calls these.
  // Each function reports an event of an advertisement to `showCB`.
  void onRewardedAdShow() { Tell(3, true); }
  void Android_onRewardClick() { Tell(4, true); }
  void onRewardedAdClosed() { Tell(5, true); }
  void Android_onVideoComplete() { Tell(6, true); }
  void onVideoError() { Tell(7, true); }
  void onRewardVerify(bool rewardVerify, float /*rewardAmount*/, const std::string& /*rewardName*/) {
    Tell(8, rewardVerify);
  }
  void Android_onSkippedVideo() { Tell(9, true); }

 private:
  void Tell(int32_t event, bool flag) const {
    if (showCB) showCB(event, flag, 0);
  }
};

}  // namespace device
