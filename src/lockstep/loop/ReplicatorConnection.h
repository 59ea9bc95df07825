// The connection to the server that orders the inputs of all players into frames.
#pragma once

#include <functional>

#include "engine/base/Json.h"

namespace battle {

class ReplicatorConnection {
 public:
  using Handler = std::function<void(const engine::Json& body)>;
  using TimedHandler = std::function<void(const engine::Json& body, int32_t elapsedMs)>;

  virtual ~ReplicatorConnection() = default;
  virtual int32_t GetClientGuid() const = 0;
  // Whether messages are delayed artificially; their bodies must not be reused then.
  virtual bool SimulatesLag() const = 0;

  virtual void Notify(const char* route, const engine::Json& body) = 0;
  // Raw handlers run on the receiving thread, in the order in which the server sent.
  virtual void RequestRaw(const char* route, const engine::Json& body, TimedHandler handler) = 0;
  virtual uint32_t RegisterNetEventRaw(const char* eventName, Handler handler) = 0;
  // The handler may still be running when this returns.
  virtual void UnregisterNetEvent(const char* eventName, uint32_t callbackID) = 0;
};

}  // namespace battle
