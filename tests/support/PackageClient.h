// The part of the game protocol that TCP and KCP share: cuts the received stream into packages and reads
// their messages.
#pragma once

#include <span>

#include "net/messages/MessageProtocol.h"
#include "net/messages/PackageProtocol.h"
#include "tests/support/Client.h"

namespace game_server {

class PackageClient : public Client {
 public:
  using Data = std::vector<uint8_t>;

  explicit PackageClient(Hub& hub);
  void Respond(uint32_t id, const std::string& route, const engine::Json& body) override;
  void Push(const std::string& route, const engine::Json& body) override;
  void Kick() override;

 protected:
  // Bytes of the stream as they come.
  void Take(std::span<const uint8_t> bytes);
  virtual void OnPackage(Data package) { Process(package); }
  void Process(Data& package);
  // Sends a whole package.
  virtual void Write(Data package) = 0;

 private:
  void Send(PomeloNet::PackageType type, std::span<const uint8_t> body);

  PomeloNet::MessageProtocol codec_;
  Data received_;
};

}  // namespace game_server
