#include "tests/support/RequestStorm.h"

#include <benchmark/benchmark.h>

#include "engine/base/Log.h"

namespace game_server {
namespace {

// Sends requests over a connection with the conditions `link`. The arguments are the duration in seconds
// and the number of requests a second. Each request must be answered or fail exactly once, and memory must
// not grow.
void RequestStorm(benchmark::State& state, PomeloNet::NetworkProtocol protocol, const char* link) {
  engine::Log::SetFilter(engine::LogLevel::Error);
  StormSettings settings;
  settings.protocol = protocol;
  settings.seconds = static_cast<int>(state.range(0));
  settings.requestsPerSecond = static_cast<int>(state.range(1));
  settings.link = LinkConditions::Parse(link);
  StormReport report;
  for (auto _ : state) report = RunStorm(settings);
  engine::Log::SetFilter(engine::LogLevel::Info);
  if (report.wrong + report.open > 0) state.SkipWithError("requests were lost or answered twice");
  state.counters["answered"] = static_cast<double>(report.answered);
  state.counters["failed"] = static_cast<double>(report.failed);
  state.counters["connections"] = report.connections;
  state.counters["median_ms"] = report.medianMs;
  state.counters["p99_ms"] = report.worstHundredthMs;
  state.counters["growth_kB"] = static_cast<double>(report.memoryAtEnd - report.memoryAfterTenth) / 1024;
}
using PomeloNet::NetworkProtocol;
BENCHMARK_CAPTURE(RequestStorm, tcp_cut_every_second, NetworkProtocol::Tcp, "cut=1000")
    ->Args({60, 2000})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(RequestStorm, kcp_loss_20_delay_50, NetworkProtocol::Kcp, "loss=20,delay=50")
    ->Args({10, 20})
    ->Args({10, 100})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

}  // namespace
}  // namespace game_server
