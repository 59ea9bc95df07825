/*
 * Checks a reliable session over datagrams with neither sockets nor a real clock. A session hands
 * its outgoing datagrams to a callback, takes incoming ones through Input, and gets the time in
 * milliseconds from the caller. Some tests join two sessions by simulated wires and compare what
 * arrives with what was sent; others feed one session by hand and look at the bytes it sends.
 * Random numbers come from fixed seeds, so a failing run can be repeated.
 */
#include "net/transport/KcpSession.h"

#include <gtest/gtest.h>

#include <map>
#include <random>

#include "tests/net/Wire.h"

namespace PomeloNet {
namespace {

using net_test::Join;
using Data = std::vector<uint8_t>;
// Its four bytes differ, so a wrong byte order shows: on the wire it reads 4, 3, 2, 1.
constexpr uint32_t kConv = 0x01020304;

Data MakeData(size_t size, uint32_t seed) {
  std::mt19937 random(seed);
  Data data(size);
  for (uint8_t& byte : data) byte = static_cast<uint8_t>(random());
  return data;
}

Data Datagram(KcpSegment segment) {
  segment.conv = kConv;
  Data datagram;
  segment.AppendTo(datagram);
  return datagram;
}

// Carries datagrams in one direction. Some are lost, some arrive twice, and their delays differ.
class Wire {
 public:
  Wire(uint32_t seed, double loss) : random_(seed), loss_(loss) {}
  void Put(std::span<const uint8_t> datagram, uint32_t now) {
    // Counts each datagram offered once, whether it is then lost or doubled.
    ++carried;
    std::uniform_real_distribution<double> chance(0, 1);
    std::uniform_int_distribution<uint32_t> jitter(0, 20);
    // One datagram in twenty is doubled, and each copy may be lost on its own.
    for (int copies = chance(random_) < 0.05 ? 2 : 1; copies > 0; --copies) {
      if (chance(random_) >= loss_) {
        // The map is sorted by arrival time. The jitter of up to 20 ms is longer than a frame of
        // 16 ms, so a later datagram can overtake an earlier one.
        moving_.emplace(now + 40 + jitter(random_), Data(datagram.begin(), datagram.end()));
      }
    }
  }
  void Deliver(KcpSession& to, uint32_t now) {
    while (!moving_.empty() && moving_.begin()->first <= now) {
      // Late and repeated datagrams are well formed, so Input must accept them too.
      EXPECT_TRUE(to.Input(moving_.begin()->second, now));
      moving_.erase(moving_.begin());
    }
  }
  int carried = 0;

 private:
  std::mt19937 random_;
  const double loss_;
  std::multimap<uint32_t, Data> moving_;
};

// Two connected sessions, which read and send once in each frame.
class Line {
 public:
  Line(uint32_t seed, double loss) : toB_(seed, loss), toA_(seed + 1, loss) {}
  // Arrivals are handed over before the updates, so both sessions can react to them within the
  // same frame.
  void Frame() {
    now += 16;
    toA_.Deliver(a, now);
    toB_.Deliver(b, now);
    a.Update(now);
    b.Update(now);
    Read(a, atA);
    Read(b, atB);
  }
  static void Read(KcpSession& session, Data& to) {
    Data piece(1024);
    // Receive returns 0 when nothing is ready. A piece is smaller than many messages, so these are
    // read in parts and compared as one stream of bytes.
    while (const size_t count = session.Receive(piece))
      to.insert(to.end(), piece.begin(), piece.begin() + count);
  }
  // The distance to the wrap is 0x100 = 256 ms, which is 16 frames of 16 ms.
  uint32_t now = 0xffffff00;  // wraps around early
  // The wires must be declared before the sessions, whose callbacks use them: members are built in
  // this order and destroyed in reverse. The callbacks also hold `this`, so a Line must stay where
  // it was built.
  Wire toB_, toA_;
  KcpSession a{kConv, [this](auto datagram) { toB_.Put(datagram, now); }};
  KcpSession b{kConv, [this](auto datagram) { toA_.Put(datagram, now); }};
  Data atA, atB;
};

TEST(KcpSession, CarriesEverySizeOverABadLineBothWays) {
  for (uint32_t seed = 1; seed <= 10; ++seed) {
    Line line(10 * seed, 0.2);
    Data fromA, fromB;
    // A datagram holds 1376 bytes of data, so 1376 fits in one and 1377 takes two. 102400 bytes
    // take 75.
    for (const size_t size : {1u, 23u, 1376u, 1377u, 5000u, 102400u, 2u}) {
      const Data up = MakeData(size, seed), down = MakeData(size, seed + 100);
      ASSERT_TRUE(line.a.Send(up, line.now));
      ASSERT_TRUE(line.b.Send(down, line.now));
      fromA = Join({fromA, up});
      fromB = Join({fromB, down});
      line.Frame();
    }
    int frames = 0;
    while ((line.atB.size() < fromA.size() || line.atA.size() < fromB.size()) && frames < 1000) {
      line.Frame();
      ++frames;
    }
    EXPECT_TRUE(line.atB == fromA) << "seed " << seed;
    EXPECT_TRUE(line.atA == fromB) << "seed " << seed;
    RecordProperty("frames" + std::to_string(seed), frames);
    RecordProperty("datagrams" + std::to_string(seed), line.toB_.carried);
    // Once all is acknowledged the line falls silent.
    for (int i = 0; i < 1000; ++i) line.Frame();
    const int before = line.toA_.carried + line.toB_.carried;
    for (int i = 0; i < 1000; ++i) line.Frame();
    EXPECT_EQ(line.toA_.carried + line.toB_.carried, before);
  }
}

TEST(KcpSession, SpeaksTheWireFormat) {
  std::vector<Data> sent;
  KcpSession session(kConv, [&](auto datagram) { sent.emplace_back(datagram.begin(), datagram.end()); });
  // Send transmits at once, without waiting for Update. The time 0x11223344 appears as 44 33 22
  // 11, lowest byte first.
  session.Send(Data{7, 8, 9}, 0x11223344);
  // conv, cmd, frg, wnd, ts, sn, una, len
  EXPECT_EQ(sent, std::vector<Data>{(Data{4, 3, 2, 1, 81, 0, 128, 0, 0x44, 0x33, 0x22, 0x11, 0, 0,
                                          0, 0, 0, 0, 0,  0, 3,   0, 0,    0,    7,    8,    9})});
  sent.clear();

  // The first fragment of a message is numbered by those that follow.
  session.Send(MakeData(1376 + 1, 1), 0x11223345);
  ASSERT_EQ(sent.size(), 2u);
  // The header of 24 bytes and 1376 bytes of data fill 1400.
  EXPECT_EQ(sent[0].size(), 1400u);
  EXPECT_EQ(sent[0][5], 1);
  EXPECT_EQ(sent[1][5], 0);
  sent.clear();

  // An acknowledgement echoes time and number, and goes out at once.
  ASSERT_TRUE(session.Input(
      Datagram({.window = 128, .timestampMs = 0x0a0b0c0d, .number = 1, .nextExpected = 3, .data = Data{1}}),
      0x11223346));
  // Segment 1 came while segment 0 is still missing, so the next expected number in the answer
  // stays 0. The incoming nextExpected of 3 confirms segments 0, 1 and 2 sent above.
  EXPECT_EQ(sent, std::vector<Data>{(Data{4, 3, 2, 1, 82, 0, 128, 0, 0x0d, 0x0c, 0x0b, 0x0a,
                                          1, 0, 0, 0, 0,  0, 0,   0, 0,    0,    0,    0})});
  sent.clear();

  // A question about the window is answered.
  session.Input(Datagram({.cmd = KcpCommand::AskWindow, .window = 128}), 0x11223347);
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_EQ(sent[0][4], 84);
}

TEST(KcpSession, DropsMalformedDatagramsWhole) {
  const Data good = Datagram({.window = 128, .data = Data{1, 2}});
  Data otherConv = good, unknownCommand = good, tooLong = good, hugeLength = good;
  otherConv[0] ^= 1;
  unknownCommand[4] = 85;
  // Byte 20 is the lowest of the length: it claims 3 bytes where 2 follow. Setting byte 23, the
  // highest, claims 0xff000002 bytes, which a check must refuse without overflowing.
  tooLong[20] = 3;
  hugeLength[23] = 0xff;
  // A good segment followed by a stray byte or a foreign segment must be dropped along with it.
  // The last two entries confirm a segment that was not sent, and exceed 1500 bytes by one: 1477 +
  // 24 = 1501.
  const Data bad[] = {{},
                      Data(good.begin(), good.begin() + 23),
                      otherConv,
                      unknownCommand,
                      tooLong,
                      hugeLength,
                      Join({good, {0}}),
                      Join({good, otherConv}),
                      Datagram({.window = 128, .nextExpected = 1, .data = Data{1}}),
                      Datagram({.window = 128, .data = MakeData(1477, 1)})};
  int answers = 0;
  KcpSession session(kConv, [&](auto) { ++answers; });
  Data out(8);
  for (const Data& datagram : bad) {
    EXPECT_FALSE(session.Input(datagram, 0));
    EXPECT_EQ(session.Receive(out), 0u);
  }
  EXPECT_EQ(answers, 0);
  // The good segment has number 0, as several of the bad ones had. That it is still taken as new
  // shows that those left nothing behind.
  EXPECT_TRUE(session.Input(good, 0));
  EXPECT_EQ(session.Receive(out), 2u);
}

TEST(KcpSession, KeepsNoMoreThanItsWindowAndGoesOnWhenItIsRead) {
  Line line(1, 0);
  // This takes 291 segments of 1376 bytes, more than twice the window of 128, so the sender has to
  // stop and resume.
  const Data data = MakeData(400'000, 1);
  line.a.Send(data, line.now);
  Data got;
  for (int frame = 0; frame < 3000; ++frame) {
    line.now += 16;
    line.toB_.Deliver(line.b, line.now);
    line.toA_.Deliver(line.a, line.now);
    line.a.Update(line.now);
    line.b.Update(line.now);
    // For the first seconds nobody reads.
    if (frame == 299) {
      Line::Read(line.b, got);
      // The reader gets at most a full window, 128 * 1376 = 176128 bytes, and gets it before the
      // rest of the message has come.
      EXPECT_LE(got.size(), 128u * 1376);
      EXPECT_GE(got.size(), 100u * 1376);
    } else if (frame > 300) {
      Line::Read(line.b, got);
    }
  }
  EXPECT_TRUE(got == data);
}

TEST(KcpSession, RefusesMoreWhileNobodyAnswers) {
  int sent = 0;
  KcpSession session(kConv, [&](auto) { ++sent; });
  const Data megabyte(1 << 20);
  int taken = 0;
  while (taken < 100 && session.Send(megabyte, 0)) ++taken;
  // Between 4 and 9 messages of 1 MiB are queued before Send returns false.
  EXPECT_GT(taken, 3);
  EXPECT_LT(taken, 10);
  // The pauses between attempts grow.
  sent = 0;
  for (uint32_t now = 0; now < 60'000; now += 16) session.Update(now);
  // The loop makes 3750 updates and allows fewer than 960 datagrams, so unanswered segments must
  // not be repeated at a steady quick pace.
  EXPECT_LT(sent, 32 * 30);
}

}  // namespace
}  // namespace PomeloNet
