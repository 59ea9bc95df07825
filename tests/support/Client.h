// The server's end of a client's connection, the same for all transports.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/Json.h"
#include "tests/support/Link.h"

namespace game_server {

class Client;

// Returns the answer to a request, or null for none. Called on the server's thread.
using Handler = std::function<engine::Json(Client& client, const engine::Json& body)>;

// The part of the server that its connections use.
class Hub {
 public:
  struct Options {
    // Ports on the loopback address; 0 lets the system choose.
    uint16_t tcpPort = 0;
    uint16_t kcpPort = 0;
    uint16_t socketIoPort = 0;
    int heartbeatSeconds = 3;
    // Parsed schemas and dictionary, as the clients use them.
    engine::Json clientProtos{}, serverProtos{}, dict{};
    std::vector<uint8_t> encryptKeys{};
    std::string encryptType{};
    // What may appear at the command points of battles, by command.
    engine::Json commands = engine::Json::Object();
    // Of new connections.
    LinkConditions link{};
  };

  virtual ~Hub() = default;
  virtual const Options& GetOptions() const = 0;
  virtual boost::asio::io_context& GetIo() = 0;
  // Numbers connections from 1.
  virtual int NextNumber() = 0;
  virtual void OnConnected(const std::shared_ptr<Client>& client) = 0;
  // A request, or a notify with id 0.
  virtual void OnMessage(Client& client, uint32_t id, const std::string& route, const engine::Json& body) = 0;
};

class Client : public std::enable_shared_from_this<Client> {
 public:
  explicit Client(Hub& hub);
  virtual ~Client() = default;

  virtual void Respond(uint32_t id, const std::string& route, const engine::Json& body) = 0;
  virtual void Push(const std::string& route, const engine::Json& body) = 0;
  // Tells the client to leave.
  virtual void Kick() = 0;
  // Ends the connection without a word.
  void Cut();
  bool IsOpen() const { return open_; }
  void SetLink(const LinkConditions& conditions);

  const int number;

 protected:
  // Releases the connection.
  virtual void Close() = 0;
  Hub& hub_;
  LinkConditions conditions_;
  const std::shared_ptr<Link> in_, out_;

 private:
  boost::asio::steady_timer cut_;
  bool open_ = true;
};

// Accepts connections of one kind until it is destroyed.
class Listener {
 public:
  virtual ~Listener() = default;
  virtual uint16_t GetPort() const = 0;
};
std::unique_ptr<Listener> ListenTcp(Hub& hub);
std::unique_ptr<Listener> ListenKcp(Hub& hub);
std::unique_ptr<Listener> ListenSocketIo(Hub& hub);

}  // namespace game_server
