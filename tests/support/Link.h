// One direction of a simulated network connection. It can delay, lose or reorder data.
#pragma once

#include <boost/asio/steady_timer.hpp>
#include <functional>
#include <map>
#include <memory>
#include <random>
#include <string_view>

namespace game_server {

struct LinkConditions {
  // Each datagram takes `delayMs` and up to `jitterMs` more.
  int delayMs = 0;
  int jitterMs = 0;
  int lossPercent = 0;
  int reorderPercent = 0;  // so many are overtaken by the next ones
  int cutAfterMs = 0;      // the whole connection ends after this time; 0 is never

  // From "delay=50,jitter=10,loss=20,reorder=5,cut=1000", any of them.
  static LinkConditions Parse(std::string_view text);
};

class Link : public std::enable_shared_from_this<Link> {
 public:
  // `conditions` may change at any time and belong to the connection, as do the actions.
  Link(boost::asio::io_context& io, const LinkConditions& conditions, unsigned seed)
      : timer_(io), conditions_(conditions), random_(seed) {}

  // Calls `arrive` when the datagram has made its way, perhaps at once or never.
  void CarryDatagram(std::function<void()> arrive);
  // Part of a stream: everything arrives in order. What is lost is sent again, and holds up the rest.
  void CarryStream(std::function<void()> arrive);
  void Close() { onTheWay_.clear(); }

 private:
  using Clock = std::chrono::steady_clock;
  bool Chance(int percent) { return static_cast<int>(random_() % 100) < percent; }
  std::chrono::milliseconds MakeDelay();
  void Put(Clock::time_point due, std::function<void()> arrive);
  void Deliver();

  boost::asio::steady_timer timer_;
  const LinkConditions& conditions_;
  std::minstd_rand random_;
  std::multimap<Clock::time_point, std::function<void()>> onTheWay_;
  Clock::time_point last_;
};

}  // namespace game_server
