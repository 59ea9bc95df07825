// Collects the local player's inputs during a stage and sends them to the server. After a lost connection it
// sends those again that the server may not have received.
#pragma once

#include <map>

#include "lockstep/loop/FrameInbox.h"
#include "lockstep/loop/LockstepFrame.h"
#include "lockstep/loop/LostKeys.h"
#include "lockstep/loop/ReplicatorConnection.h"

namespace battle {

class InputSender {
 public:
  // Starts a stage for this player; call `Clear` first.
  void Begin(int32_t playerID);
  void Clear();

  // Queues an input that is meant for frame `frameID`; skips a key that was already sent in that state.
  void Add(const LockstepInput& input, int32_t frameID);
  // Keeps an input until sending goes on: its key is then sent in its newest state.
  void AddForLater(const LockstepInput& input);
  // Whether the newest state of the key is still on this device.
  bool IsWaiting(BattleKeyType key) const;
  // Whether the newest state of the key hasn't returned in a frame yet.
  bool IsOnItsWay(BattleKeyType key) const { return IsWaiting(key) || lost_.Has(key); }
  // Call when the simulation has released the keys, so that their old state may be sent again.
  void ForgetSentKeys() { oldFrame_.ClearInputs(0); }

  // For a client that was started anew or has joined its match again: its player held keys before, which the
  // match's earlier frames press again. Releases them after these frames, except those that the player has
  // used since.
  void ReleaseOldKeys();
  // `nextFrame` is the first frame that the new connection has to bring.
  void OnConnectionReplaced(int32_t nextFrame);
  // Call after frames before `frameID` have run. Once one came over the present connection, the own inputs in
  // it and in missed frames have told what the server received over the last one.
  void OnFramesRun(int32_t frameID) { flowing_ = flowing_ || frameID > nextFrame_; }
  // Call for the own player's inputs in each frame that runs. Returns whether all its keys were sent since
  // the stage began.
  bool OnReturned(std::span<const LockstepInput> inputs) { return lost_.OnSeen(inputs); }

  // Sends pending inputs once in each frame of the server. `tick` is the next tick's number, for the log.
  void SendAtServerFrame(int32_t serverFrame, bool clockRestarted, int32_t tick,
                         ReplicatorConnection* connection);
  // Sets the server's frame from which `SendAtServerFrame` may send.
  void SetSendFrame(int64_t serverFrame) { sendInputTime_ = serverFrame; }
  // Sends pending inputs at once, except move directions, which wait for the server's next frame. Before the
  // first tick all keys wait, in their newest state: the first frame holds all that was sent before it,
  // and would grow with the time that others need to join.
  void Flush(ReplicatorConnection* connection, bool hasTicked);
  // Sends all pending inputs at once, also before the first tick and those that were kept for later.
  void FlushAll(ReplicatorConnection& connection);
  // For a battle without a server: adds the pending inputs to the inbox, as frame `frameID` if there are
  // none.
  void FlushLocal(FrameInbox& inbox, int32_t frameID);

 private:
  bool TakeEarlyEvent();
  void Send(ReplicatorConnection* connection);
  void NoteSent();
  void ClearPending();

  LockstepFrame curFrame_;  // pending inputs; one entry, for the local player
  LockstepFrame oldFrame_;  // the inputs sent last
  LostKeys lost_;
  bool flowing_ = false;                    // whether a frame of the present connection has run
  int32_t nextFrame_ = 0;                   // the first frame of the present connection
  int64_t sendInputTime_ = 0;               // the server's frame from which pending inputs may go out
  std::map<int32_t, int32_t> earlyEvents_;  // how often each event was sent before the first tick
  engine::Json sendMsg_ = engine::Json::Object();
};

}  // namespace battle
