// Sends many requests through the connection manager, and checks how each of them ends. Reconnects when the
// connection is lost.
#pragma once

#include "net/PomeloClientManager.h"
#include "tests/support/GameServer.h"

namespace game_server {

struct StormSettings {
  PomeloNet::NetworkProtocol protocol = PomeloNet::NetworkProtocol::Tcp;
  int seconds = 3;
  int requestsPerSecond = 2000;
  LinkConditions link;
};

struct StormReport {
  int64_t sent = 0;
  int64_t unsent = 0;  // there was no connection
  int64_t answered = 0;
  int64_t failed = 0;
  int64_t wrong = 0;  // ended twice, or with another request's answer
  int64_t open = 0;   // sent and never ended
  int connections = 0;
  double medianMs = 0;  // from sending to the callback on the main thread
  double worstHundredthMs = 0;
  // Of the whole process, server included.
  int64_t memoryAfterTenth = 0;
  int64_t memoryAtEnd = 0;
};

StormReport RunStorm(const StormSettings& settings);

}  // namespace game_server
