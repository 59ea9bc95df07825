/*
 * Connects two KcpSession objects within one process and measures the work for one message and the
 * delay of messages on a lossy line. Containers take the place of the network: a session passes
 * outgoing datagrams to its callback, and the benchmark later gives them to the other session's
 * Input and collects the content with Receive. The sessions get the time from the caller, so no
 * benchmark waits for a real clock.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <map>
#include <random>

#include "net/transport/KcpSession.h"

namespace PomeloNet {
namespace {

using Data = std::vector<uint8_t>;

// Sends one message, receives it and acknowledges it.
void KcpSmallMessage(benchmark::State& state) {
  std::vector<Data> toB, toA;
  KcpSession a(1, [&](auto datagram) { toB.emplace_back(datagram.begin(), datagram.end()); });
  KcpSession b(1, [&](auto datagram) { toA.emplace_back(datagram.begin(), datagram.end()); });
  const Data message(static_cast<size_t>(state.range(0)));
  Data piece(1024);
  uint32_t now = 0;
  for (auto _ : state) {
    a.Send(message, now);
    while (!toA.empty() || !toB.empty()) {
      // The exchange empties the queue before its datagrams are delivered, so each is delivered
      // once. Answers land in the other queue, and the outer loop goes on until both are empty.
      for (const Data& datagram : std::exchange(toB, {})) b.Input(datagram, now);
      while (b.Receive(piece) > 0) {
      }
      for (const Data& datagram : std::exchange(toA, {})) a.Input(datagram, now);
    }
    now += 16;
  }
  state.SetBytesProcessed(state.iterations() * state.range(0));
}
BENCHMARK(KcpSmallMessage)->Arg(64)->Arg(100 << 10);

// Sends 20 messages a second over a network with a delay of 50 ms in each direction, and measures how late
// they arrive. The argument is the loss in per cent. Time is simulated.
void KcpDelay(benchmark::State& state) {
  std::mt19937 random(1);
  std::vector<double> delays;
  for (auto _ : state) {
    uint32_t now = 0;
    std::multimap<uint32_t, Data> toB, toA;
    const auto wire = [&](std::multimap<uint32_t, Data>& to) {
      return [&](std::span<const uint8_t> datagram) {
        if (random() % 100 < static_cast<uint32_t>(state.range(0))) return;
        // The key is the time of arrival. A multimap keeps datagrams with equal times in the order
        // in which they were sent.
        to.emplace(now + 50, Data(datagram.begin(), datagram.end()));
      };
    };
    KcpSession a(1, wire(toB)), b(1, wire(toA));
    uint32_t arrived = 0;
    for (; now < 200'000; ++now) {
      if (now % 50 == 0) a.Send(Data(1), now);
      for (; !toB.empty() && toB.begin()->first <= now; toB.erase(toB.begin()))
        b.Input(toB.begin()->second, now);
      // Message n was sent at 50 * n, and messages arrive in order, so counting them is enough to
      // know when each was sent. If message 3 arrives at 260, its delay is 260 - 150 = 110 ms.
      for (Data piece(1); b.Receive(piece) > 0; ++arrived) delays.push_back(now - 50.0 * arrived);
      // Acknowledgements are read and timers run only every 16 ms, while `b` takes in data every
      // millisecond.
      if (now % 16 != 0) continue;
      for (; !toA.empty() && toA.begin()->first <= now; toA.erase(toA.begin()))
        a.Input(toA.begin()->second, now);
      a.Update(now);
      b.Update(now);
    }
  }
  std::ranges::sort(delays);
  state.counters["median_ms"] = delays[delays.size() / 2];
  state.counters["p99_ms"] = delays[delays.size() * 99 / 100];
}
BENCHMARK(KcpDelay)->Arg(0)->Arg(5)->Arg(20)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace PomeloNet
