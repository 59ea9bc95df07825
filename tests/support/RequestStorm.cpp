/*
 * Runs a server and a client in one process and sends numbered requests at a steady rate. The
 * server returns the number, so that each answer can be compared with its request. Run alternates
 * between asking what is due and Frame, which lets the client's world and the dispatcher work. The
 * callbacks count in ended_ how often each request ended, and Finish turns the counts and delays
 * into the report. When a connection is lost, Connect makes a new client, until ending_ is set.
 */
#include "tests/support/RequestStorm.h"

#include <unistd.h>

#include <algorithm>
#include <fstream>

#include "core/DispatcherEx.h"
#include "engine/World.h"
#include "net/messages/ProtoManager.h"
#include "tests/support/Script.h"

namespace game_server {

using engine::Json;
using net::PomeloClientManager;
using std::chrono::duration;
using std::chrono::steady_clock;

namespace {

constexpr const char* kRoute = "storm.stormHandler.ask";

GameServer::Options MakeOptions(const LinkConditions& link) {
  using PomeloNet::ProtoManager;
  const Json schema = Json::Object({{kRoute, Json::Object({{"required uInt32 n", 1}})}});
  // Both directions get the same schema, since the answer carries the same field as the request.
  ProtoManager::InitOrignalProtos(schema, schema.Clone(), Json::Array());
  GameServer::Options options;
  options.clientProtos = ProtoManager::clientProtos;
  options.serverProtos = ProtoManager::serverProtos;
  options.dict = ProtoManager::dict;
  options.link = link;
  return options;
}

// Resident memory in bytes. The second number in statm counts pages, hence the factor: 1000 pages
// of 4096 bytes are 4096000.
int64_t GetMemory() {
  std::ifstream file("/proc/self/statm");
  int64_t total = 0, resident = 0;
  file >> total >> resident;
  return resident * sysconf(_SC_PAGESIZE);
}

// Good for one run: the counters and ended_ are never reset.
class Storm {
 public:
  explicit Storm(const StormSettings& settings)
      : settings_(settings),
        server_(MakeOptions(settings.link)),
        manager_(world_.CreateObject("managers").AddComponent<PomeloClientManager>()) {
    server_.Handle(kRoute, [](Client&, const Json& body) { return Json::Object({{"n", body["n"]}}); });
    const auto count = static_cast<size_t>(settings.seconds * settings.requestsPerSecond);
    ended_.resize(count);
    // Touched now, so that filling it doesn't look like growth.
    delays_.resize(count);
    // Keeps the capacity, so that adding up to count delays allocates nothing.
    delays_.clear();
  }

  StormReport Run() {
    const auto begin = steady_clock::now();
    const auto passed = [&] { return duration<double>(steady_clock::now() - begin).count(); };
    PomeloClientManager::conv = 1;
    Connect();
    while (asked_ < static_cast<int64_t>(ended_.size())) {
      // Follows the clock, not the number of frames, so a slow frame is made up for: at 2000
      // requests per second, 4 ms make 8 due. The upper limit keeps the numbers within ended_.
      const double due = std::min(passed() * settings_.requestsPerSecond, static_cast<double>(ended_.size()));
      while (static_cast<double>(asked_) < due) Ask();
      Frame();
      if (report_.memoryAfterTenth == 0 && passed() > 0.1 * settings_.seconds)
        report_.memoryAfterTenth = GetMemory();
    }
    // What is on its way arrives; the rest ends with the connection.
    const auto end = steady_clock::now() + std::chrono::seconds(2);
    while (report_.answered + report_.failed < report_.sent && steady_clock::now() < end) Frame();
    // Must be set before disconnecting, or the disconnect event would open another connection.
    ending_ = true;
    manager_.Disconnect();
    Frame();
    report_.memoryAtEnd = GetMemory();
    return Finish();
  }

 private:
  void Frame() {
    std::this_thread::sleep_for(std::chrono::milliseconds(4));
    world_.Frame(0.004);
    core::DispatcherEx::Drain();
  }

  void Connect() {
    if (ending_) return;
    ++report_.connections;
    const bool tcp = settings_.protocol == PomeloNet::NetworkProtocol::Tcp;
    const uint16_t port = tcp ? server_.GetTcpPort() : server_.GetKcpPort();
    const auto client =
        manager_.NewClient("127.0.0.1:" + std::to_string(port), settings_.protocol,
                           Script([this](int32_t) { manager_.Connect(manager_.pomeloClient, {}); }));
    manager_.InitProtos(client, true);
    manager_.RegisterNetEvent(client, "disconnect", [this](const Json&, int32_t) { Connect(); });
    manager_.SetMainClient(client);
  }

  void Ask() {
    const int64_t n = asked_++;
    const auto begin = steady_clock::now();
    const auto end = [this, n, begin](const Json& answer, int32_t) {
      // The counter was above 0 if this request had ended before. A null answer is no object, so
      // it counts as failed but not as another request's answer.
      if (ended_[static_cast<size_t>(n)]++ > 0 || (answer.IsObject() && answer["n"] != Json(n)))
        ++report_.wrong;
      if (answer.IsNull()) {
        ++report_.failed;
        return;
      }
      ++report_.answered;
      delays_.push_back(duration<float, std::milli>(steady_clock::now() - begin).count());
    };
    if (manager_.Request(manager_.pomeloClient, kRoute, Json::Object({{"n", n}}), end)) {
      ++report_.sent;
    } else {
      ++report_.unsent;
      // Marked as ended, or Finish would count it as open although it was never sent.
      ++ended_[static_cast<size_t>(n)];
    }
  }

  StormReport Finish() {
    report_.open = std::ranges::count(ended_, 0);
    std::ranges::sort(delays_);
    if (!delays_.empty()) {
      report_.medianMs = static_cast<double>(delays_[delays_.size() / 2]);
      // Of 6000 sorted delays this takes index 5940, which leaves 59 behind it. The index stays
      // below the size even for a single delay.
      report_.worstHundredthMs = static_cast<double>(delays_[delays_.size() * 99 / 100]);
    }
    return report_;
  }

  // The order matters: server_ is built from the settings, and manager_ refers to a component that
  // lives in world_.
  const StormSettings settings_;
  engine::World world_;
  GameServer server_;
  PomeloClientManager& manager_;
  bool ending_ = false;
  int64_t asked_ = 0;
  std::vector<uint8_t> ended_;
  std::vector<float> delays_;
  StormReport report_;
};

}  // namespace

StormReport RunStorm(const StormSettings& settings) {
  // Comes first, because the constructor of Storm already adds this component to an object.
  engine::Registry::Add<PomeloClientManager>();
  return Storm(settings).Run();
}

}  // namespace game_server
