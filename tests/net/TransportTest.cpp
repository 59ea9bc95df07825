/*
 * Tests the cutting of a byte stream into packages, then the TCP and KCP transports over real
 * loopback sockets. An Owner supplies the handlers and records their calls. TCP handlers run on
 * the socket thread, so those tests wait with Owner::Wait or Settle before they read the records.
 * KCP handlers run inside Update on the test's own thread, so those tests drive the transport and
 * its peer in a loop. In both, a test opens the transport first, and closing or dropping it must
 * not be reported as a disconnection.
 */
#include "net/transport/Transport.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <boost/asio.hpp>
#include <chrono>
#include <condition_variable>
#include <future>
#include <random>
#include <thread>

#include "core/DispatcherEx.h"
#include "engine/base/Log.h"
#include "net/buffers/MemoryPool.h"
#include "net/transport/KcpSession.h"
#include "net/transport/SocketThread.h"
#include "net/transport/TcpTransporter.h"
#include "net/transport/Transporter.h"
#include "tests/net/Wire.h"

namespace PomeloNet {
namespace {

using boost::asio::ip::tcp;
using boost::asio::ip::udp;
using net_test::Join;
using net_test::Pooled;
using Pomelo::Common::Bytes;
using Pomelo::Common::BytesPtr;
using Pomelo::Common::MemoryPool;
using Data = std::vector<uint8_t>;

Data Package(size_t length, uint8_t fill) {
  // The header is the type byte 4 and the body length in three bytes, highest first: a length of
  // 300 gives 04 00 01 2C, and 304 bytes in all.
  Data package(length + 4, fill);
  package[0] = 4;
  for (int i = 1; i < 4; ++i) package[i] = static_cast<uint8_t>(length >> 8 * (3 - i));
  return package;
}

// Records the events of a transport. A test can wait for them, up to a time limit.
class Owner {
 public:
  // The handlers keep a pointer to this Owner, so it must outlive the transport and any work still
  // queued for it.
  TransportHandlers Handlers() {
    return {[this] { Note([this] { ++connected; }); },
            [this](const BytesPtr& package) {
              // The bytes are copied, so the record does not depend on the pooled buffer later.
              Note([&] { packages.emplace_back(package->Used().begin(), package->Used().end()); });
              // Called after the lock is released and the package is recorded, so the hook may
              // throw or drop the transport, and counts its own package.
              if (onPackage) onPackage();
            },
            [this] { Note([this] { ++disconnected; }); }, [this] { Note([this] { ++heard; }); }};
  }
  template <class Condition>
  bool Wait(Condition condition, std::chrono::milliseconds limit = std::chrono::seconds(20)) {
    // The condition runs under the lock that Note takes, so it may read the counters while the
    // socket thread changes them.
    std::unique_lock guard(lock_);
    return changed_.wait_for(guard, limit, condition);
  }
  std::function<void()> onPackage;
  int connected = 0;
  int disconnected = 0;
  int heard = 0;
  std::vector<Data> packages;

 private:
  template <class Change>
  void Note(Change change) {
    const std::scoped_lock guard(lock_);
    change();
    changed_.notify_all();
  }
  std::mutex lock_;
  std::condition_variable changed_;
};

// Has no socket: tests pass the received bytes to processBytes by hand.
class Reader : public Transporter {
 public:
  using Transporter::Transporter;
  void open() override {}
  void receive() override {}
  void send(const BytesPtr&) override {}
  bool IsSocketConnected() const override { return true; }
};

TEST(Transporter, CutsPackagesWhereverTheStreamIsSplit) {
  const std::vector<Data> packages{Package(0, 0), Package(5, 1), Package(300, 2), Package(0, 0),
                                   Package(1, 3)};
  Data stream;
  for (const Data& package : packages) stream = Join({stream, package});
  // Steps of 1 and 3 split the four-byte headers as well as the bodies; the last step passes all
  // packages at once.
  for (const size_t step : {size_t{1}, size_t{3}, size_t{7}, stream.size()}) {
    Owner owner;
    Reader reader(owner.Handlers());
    for (size_t at = 0; at < stream.size(); at += step) {
      reader.processBytes(std::span(stream).subspan(at, std::min(step, stream.size() - at)));
    }
    EXPECT_EQ(owner.packages, packages) << step;
  }
}

TEST(Transporter, GrowsOnceForAnOversizedPackage) {
  engine::LogCapture log;
  Owner owner;
  Reader reader(owner.Handlers());
  reader.processBytes(Package(10'000, 1));
  // 9,004 bytes fit in the buffer that grew for the first package, so no second line is logged.
  reader.processBytes(Package(9'000, 2));
  EXPECT_EQ(owner.packages, (std::vector<Data>{Package(10'000, 1), Package(9'000, 2)}));
  ASSERT_EQ(log.Lines().size(), 1u);
  EXPECT_EQ(log.Lines()[0].text, "[Network] package size 10004 exceeds default maximun size 8192");
}

TEST(Transporter, ALargePackageInPiecesArrivesWhole) {
  Owner owner;
  Reader reader(owner.Handlers());
  const Data package = Package(100'000, 7);
  for (size_t at = 0; at < package.size(); at += 2048)
    reader.processBytes(std::span(package).subspan(at, std::min<size_t>(2048, package.size() - at)));
  EXPECT_EQ(owner.packages, std::vector<Data>{package});
  // 100,004 bytes in steps of 2,048 make 49 pieces. The owner hears of each one, long before the
  // package is complete.
  EXPECT_EQ(owner.heard, 49);
}

TEST(Transporter, GoesOnAfterAFailingHandlerButNotOnceClosed) {
  engine::LogCapture log;
  Owner owner;
  Reader reader(owner.Handlers());
  // The first exception must not cost the second package. The close during the second then stops
  // the third, from the same bytes, and the fourth, from a later call.
  owner.onPackage = [&] {
    if (owner.packages.size() == 2) reader.close();
    throw std::runtime_error("bad package");
  };
  reader.processBytes(Join({Package(1, 1), Package(2, 2), Package(3, 3)}));
  reader.processBytes(Package(4, 4));
  EXPECT_EQ(owner.packages.size(), 2u);
  EXPECT_TRUE(log.Contains("bad package"));
}

class TcpTransport : public testing::Test {
 protected:
  // The transport goes first, and Settle lets the socket thread finish before the members that its
  // handlers use are destroyed.
  ~TcpTransport() override {
    transport.reset();
    Settle();
  }
  // Returns when the socket thread has done what it was given, and what followed from that.
  static void Settle() {
    // The first round waits for work already queued, the second for what that work queued in turn.
    for (int i = 0; i < 2; ++i) {
      std::promise<void> done;
      boost::asio::post(SocketThread(), [&] { done.set_value(); });
      done.get_future().wait();
    }
  }
  void Connect() {
    transport = Make();
    transport->open();
    peer = acceptor.accept();
    // The wait has to come before start, which throws while there is no connection.
    ASSERT_TRUE(owner.Wait([this] { return owner.connected == 1; }));
    ASSERT_TRUE(transport->IsSocketConnected());
    transport->start();
  }
  std::shared_ptr<Transport> Make() {
    const auto endpoint = acceptor.local_endpoint();
    return MakeTransport({NetworkProtocol::Tcp, endpoint.address().to_string(), endpoint.port(), 0},
                         owner.Handlers());
  }
  // Declared before the sockets, so that it is destroyed after them.
  boost::asio::io_context context;
  // Port 0 lets the system choose a free port, which Make reads back from the acceptor.
  tcp::acceptor acceptor{context, {boost::asio::ip::make_address("127.0.0.1"), 0}};
  Owner owner;
  std::shared_ptr<Transport> transport;
  tcp::socket peer{context};
};

TEST_F(TcpTransport, TakesTheFamilyFromTheAddress) {
  try {
    acceptor = tcp::acceptor(context, {boost::asio::ip::make_address("::1"), 0});
  } catch (const boost::system::system_error&) {
    GTEST_SKIP() << "This machine has no IPv6";
  }
  Connect();
}

TEST_F(TcpTransport, CarriesWholePackagesFromSeveralThreads) {
  Connect();
  constexpr int kPackages = 500;
  std::vector<BytesPtr> sent[2];
  std::vector<std::thread> senders;
  for (uint8_t id = 0; id < 2; ++id) {
    senders.emplace_back([&, id] {
      for (int i = 0; i < kPackages; ++i) {
        const MemoryPool::Frame frame;
        // The body is at least one byte long, so that its first byte can name the sender.
        sent[id].push_back(Pooled(Package(static_cast<size_t>(i) + 1, id)));
        transport->send(sent[id].back());
      }
    });
  }
  // The peer sends everything back.
  Owner seen;
  Reader reader(seen.Handlers());
  Data piece(5000);
  // Everything read is sent back before the next check, so the loop ends with all packages
  // returned.
  while (seen.packages.size() < 2 * kPackages) {
    const size_t count = peer.read_some(boost::asio::buffer(piece));
    reader.processBytes(std::span(piece).first(count));
    boost::asio::write(peer, boost::asio::buffer(piece, count));
  }
  for (auto& sender : senders) sender.join();
  ASSERT_TRUE(owner.Wait([&] { return owner.packages.size() == 2 * kPackages; }));
  EXPECT_TRUE(owner.packages == seen.packages);
  // The two threads may mix in any order, but the packages of each must stay whole and in
  // sequence: the nth package of a sender has a body of n bytes.
  std::array<size_t, 2> next{};
  for (const Data& package : seen.packages) {
    const uint8_t id = package[4];
    ASSERT_TRUE(package == Package(++next.at(id), id));
  }
}

TEST_F(TcpTransport, ReportsTheLossOfTheConnectionOnce) {
  Connect();
  peer.close();
  ASSERT_TRUE(owner.Wait([this] { return owner.disconnected > 0; }));
  EXPECT_FALSE(transport->IsSocketConnected());
  // A buffer sent after the loss must still go back to the pool, and must not cause a second
  // report.
  const BytesPtr late = Pooled(Package(1, 1));
  transport->send(late);
  Settle();
  EXPECT_EQ(late->state, Bytes::State::Freed);
  EXPECT_EQ(owner.disconnected, 1);
}

TEST_F(TcpTransport, MayBeDroppedByItsOwnHandler) {
  // Set before Connect, because packages may reach the hook on the socket thread from then on.
  owner.onPackage = [this] { transport.reset(); };
  Connect();
  // Both packages go out in one write, so the second may already be in the transport when the
  // first drops it.
  boost::asio::write(peer, boost::asio::buffer(Join({Package(1, 1), Package(2, 2)})));
  // The peer sees the end of the connection.
  Data piece(8);
  boost::system::error_code status;
  peer.read_some(boost::asio::buffer(piece), status);
  EXPECT_TRUE(status);
  Settle();
  EXPECT_EQ(owner.packages.size(), 1u);
  EXPECT_EQ(owner.disconnected, 0);
}

TEST_F(TcpTransport, GivesBuffersBackThatAClosedConnectionNeverWrote) {
  Connect();
  // More than the sockets take while the peer does not read.
  std::vector<BytesPtr> sent;
  // The large packages alone make 18 MB, so many buffers are still queued at the close. The small
  // ones check that buffers of another size are returned too.
  for (int i = 0; i < 400; ++i) {
    sent.push_back(Pooled(Package(i < 300 ? 60'000 : 1'000, 1)));
    transport->send(sent.back());
  }
  transport->close();
  sent.push_back(Pooled(Package(1, 1)));
  transport->send(sent.back());
  Settle();
  EXPECT_TRUE(
      std::ranges::all_of(sent, [](const BytesPtr& buffer) { return buffer->state == Bytes::State::Freed; }));
  EXPECT_EQ(owner.disconnected, 0);
}

TEST_F(TcpTransport, StillDeliversWhatWasSentBeforeTheClose) {
  Connect();
  for (uint8_t i = 0; i < 20; ++i) transport->send(Pooled(Package(100, i)));
  transport->close();
  Data all(10'000);
  boost::system::error_code end;
  // The buffer is larger than the 20 packages of 104 bytes, so the read ends only when the
  // connection does, and its error lands in end.
  EXPECT_EQ(boost::asio::read(peer, boost::asio::buffer(all), end), 20u * 104);
}

TEST_F(TcpTransport, EndsAFailedAttemptWithOneCall) {
  transport = Make();
  // Closed only after Make has read the port; now nobody listens there.
  acceptor.close();
  transport->open();
  // The connected handler also reports a failed attempt, so the owner has to ask IsSocketConnected
  // for the outcome.
  ASSERT_TRUE(owner.Wait([this] { return owner.connected > 0; }));
  EXPECT_FALSE(transport->IsSocketConnected());
  EXPECT_THROW(transport->start(), std::runtime_error);
  Settle();
  EXPECT_EQ(owner.connected, 1);
  EXPECT_EQ(owner.disconnected, 0);
}

TEST_F(TcpTransport, GivesUpOnAPeerThatNeverAnswers) {
  // Whoever comes to a full queue gets no answer at all.
  acceptor.listen(0);
  std::vector<tcp::socket> others;
  // The context is never run and the callbacks never come; starting the connections is enough to
  // fill the queue.
  for (int i = 0; i < 4; ++i)
    others.emplace_back(context).async_connect(acceptor.local_endpoint(), [](const auto&) {});
  const auto limit = std::exchange(TcpTransporter::ConnectLimit, std::chrono::milliseconds(200));
  const engine::LogCapture log;
  transport = Make();
  transport->open();
  // Restored while the attempt is still running, so open has to take the limit when it is called.
  // Being static, it would otherwise shorten the attempts of later tests.
  TcpTransporter::ConnectLimit = limit;
  ASSERT_TRUE(owner.Wait([this] { return owner.connected > 0; }));
  EXPECT_FALSE(transport->IsSocketConnected());
  EXPECT_TRUE(log.Contains("unable to connect to server: Connection timed out"));
}

TEST(MakeTransport, RefusesNamesAndTheMissingProtocol) {
  for (const auto protocol : {NetworkProtocol::Tcp, NetworkProtocol::Kcp}) {
    // Only numeric addresses are accepted; a host name is not looked up.
    EXPECT_ANY_THROW(MakeTransport({protocol, "localhost", 1, 0}, {}));
  }
  EXPECT_ANY_THROW(MakeTransport({NetworkProtocol::Udp, "127.0.0.1", 1, 0}, {}));
}

// The other end of a KCP connection, with a real socket. A fifth of the datagrams is lost in each
// direction.
class KcpPeer {
 public:
  // Echo has to return when no datagram is waiting, instead of blocking the loop that also drives
  // the transport.
  KcpPeer() { socket_.non_blocking(true); }
  uint16_t Port() const { return socket_.local_endpoint().port(); }
  // Sends back whatever arrives.
  void Echo(uint32_t now) {
    Data datagram(2000);
    boost::system::error_code status;
    // Each receive also stores the sender in client_, where the replies go. With nothing waiting,
    // the count is 0 and the loop ends.
    while (const size_t count = socket_.receive_from(boost::asio::buffer(datagram), client_, 0, status)) {
      if (random_() % 5 != 0) session_.Input(std::span(datagram).first(count), now);
    }
    Data piece(3000);
    while (const size_t count = session_.Receive(piece)) session_.Send(std::span(piece).first(count), now);
    // Comes after the input and the echo, so that this round's replies and acknowledgements can go
    // out with it.
    session_.Update(now);
  }
  void SendRaw(const Data& datagram) { socket_.send_to(boost::asio::buffer(datagram), client_); }

 private:
  boost::asio::io_context context_;
  udp::socket socket_{context_, udp::endpoint(boost::asio::ip::make_address("127.0.0.1"), 0)};
  udp::endpoint client_;
  // The fixed seed gives the same series of draws in each run.
  std::mt19937 random_{1};
  // The number 77 must equal the one given to MakeTransport. Declared last, as its callback uses
  // the members above.
  KcpSession session_{77, [this](std::span<const uint8_t> datagram) {
                        if (random_() % 5 != 0) {
                          socket_.send_to(boost::asio::buffer(datagram.data(), datagram.size()), client_);
                        }
                      }};
};

TEST(KcpTransport, CarriesPackagesOverARealSocket) {
  KcpPeer peer;
  Owner owner;
  const auto transport =
      MakeTransport({NetworkProtocol::Kcp, "127.0.0.1", peer.Port(), 77}, owner.Handlers());
  transport->open();
  // No answer is awaited, so the handler has run by the time open returns.
  EXPECT_EQ(owner.connected, 1);
  transport->start();
  std::vector<Data> sent;
  for (const size_t length : {0u, 1u, 1500u, 102'400u, 3u}) {
    sent.push_back(Package(length, static_cast<uint8_t>(length)));
    const MemoryPool::Frame frame;
    const BytesPtr buffer = Pooled(sent.back());
    transport->send(buffer);
    // The buffer is free as soon as send returns, so a later repeat of a lost datagram cannot
    // depend on it.
    EXPECT_EQ(buffer->state, Bytes::State::Freed);
  }
  // The peer's clock advances 5 ms for each real sleep of 5 ms, which allows at least 20 seconds
  // before the test gives up.
  for (uint32_t now = 0; now < 20'000 && owner.packages.size() < sent.size(); now += 5) {
    peer.Echo(now);
    // Neither datagram is valid KCP, and the packages must arrive in spite of them. Echo runs
    // first because it learns the address.
    peer.SendRaw(Data(1501, 1));
    peer.SendRaw(Data(10, 1));
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    transport->Update();
  }
  EXPECT_TRUE(owner.packages == sent);
}

TEST(KcpTransport, TakesAFloodInParts) {
  KcpPeer peer;
  Owner owner;
  const auto transport =
      MakeTransport({NetworkProtocol::Kcp, "127.0.0.1", peer.Port(), 77}, owner.Handlers());
  owner.onPackage = [] { core::DispatcherEx::RunOnMainThread([] {}); };
  transport->open();
  // Packages without a body; the peer sends them back.
  constexpr size_t kPackages = 20'000;
  Data flood;
  for (size_t i = 0; i < kPackages; ++i) flood.insert(flood.end(), {4, 0, 0, 0});
  transport->send(Pooled(flood));
  size_t most = 0;
  for (uint32_t now = 0; now < 20'000 && owner.packages.size() < kPackages; now += 5) {
    peer.Echo(now);
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    const size_t before = owner.packages.size();
    transport->Update();
    // The most packages that one Update delivered. A limit below 1,300 spreads the 20,000 over at
    // least 16 calls.
    most = std::max(most, owner.packages.size() - before);
  }
  // Drops the empty actions that the hook queued, so that they do not stay behind for other tests.
  core::DispatcherEx::Clear();
  EXPECT_EQ(owner.packages.size(), kPackages);
  EXPECT_LT(most, 1'300u);
}

TEST(KcpTransport, MayBeDroppedByItsOwnHandler) {
  KcpPeer peer;
  Owner owner;
  auto transport = MakeTransport({NetworkProtocol::Kcp, "127.0.0.1", peer.Port(), 77}, owner.Handlers());
  // Resets the very pointer through which Update was called, so the transport must last until that
  // call returns. The loop below ends once the pointer is empty.
  owner.onPackage = [&] { transport.reset(); };
  transport->open();
  transport->send(Pooled(Join({Package(1, 1), Package(2, 2)})));
  for (uint32_t now = 0; now < 20'000 && transport; now += 5) {
    peer.Echo(now);
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    transport->Update();
  }
  // The second package came in the same bytes but must not be delivered after the drop.
  EXPECT_EQ(owner.packages.size(), 1u);
  EXPECT_EQ(owner.disconnected, 0);
}

}  // namespace
}  // namespace PomeloNet
