/*
 * Cuts a byte stream into packages, answers them, and builds the packages that go back. Take
 * collects bytes in received_ and hands each complete package to OnPackage, from where it reaches
 * Process. Process answers handshakes and heartbeats itself and gives decoded data messages to the
 * hub. In the other direction, Respond, Push and Kick go through Send, which puts the header in
 * front and calls the subclass's Write.
 */
#include "tests/support/PackageClient.h"

#include "engine/base/Log.h"
#include "net/buffers/EncodingUTF8.h"
#include "net/buffers/MemoryPool.h"

namespace game_server {

using engine::Json;
using Pomelo::Common::Bytes;
using Pomelo::Common::MemoryPool;
using PomeloNet::PackageProtocol::HEADER_LENGTH;

namespace {

// A text that begins like this contains JSON that must be sent exactly as it was received. Parsing it here
// could change or reject it.
constexpr std::string_view kUnread = "\"unread:";

// Replaces a marked string by the text inside it, without its quotes and escapes:
// "unread:{\"a\":1}" becomes {"a":1}. The parsed string has lost its opening quote, so one
// character less than kUnread.size() is skipped.
std::vector<uint8_t> PassOnUnread(std::span<const uint8_t> body) {
  std::string text(body.begin(), body.end());
  for (size_t begin = text.find(kUnread); begin != text.npos; begin = text.find(kUnread, begin)) {
    // Looks for the closing quote. A backslash skips two characters, so that an escaped quote
    // doesn't end the string.
    size_t end = begin + kUnread.size();
    while (text[end] != '"') end += text[end] == '\\' ? 2 : 1;
    const std::string unread = Json::Parse(std::string_view(text).substr(begin, end + 1 - begin)).String();
    text.replace(begin, end + 1 - begin, unread, kUnread.size() - 1);
  }
  return {text.begin(), text.end()};
}

}  // namespace

// The schemas are exchanged: the server decodes what clients encode, and the other way round.
PackageClient::PackageClient(Hub& hub)
    : Client(hub),
      codec_(hub.GetOptions().encryptKeys, hub.GetOptions().encryptType, hub.GetOptions().dict,
             hub.GetOptions().clientProtos, hub.GetOptions().serverProtos) {}

void PackageClient::Take(std::span<const uint8_t> bytes) {
  received_.insert(received_.end(), bytes.begin(), bytes.end());
  size_t begin = 0;
  while (IsOpen() && received_.size() - begin >= HEADER_LENGTH) {
    const uint8_t* const head = received_.data() + begin;
    // The header is one byte of type and three of length, highest first: 0, 1, 2 mean a body of
    // 258 bytes, 262 in all.
    const size_t length = HEADER_LENGTH + static_cast<size_t>(head[1] << 16 | head[2] << 8 | head[3]);
    // The rest of this package comes with a later call; until then its beginning stays in
    // received_.
    if (received_.size() - begin < length) break;
    OnPackage({head, head + length});
    begin += length;
  }
  received_.erase(received_.begin(), received_.begin() + static_cast<std::ptrdiff_t>(begin));
}

void PackageClient::Process(Data& data) {
  if (!IsOpen()) return;
  const MemoryPool::Frame frame;
  const PomeloNet::Package package = PomeloNet::PackageProtocol::decode(Bytes::Attach(data));
  if (package.type == PomeloNet::PKG_HANDSHAKE) {
    const Json reply = Json::Object(
        {{"code", 200}, {"sys", Json::Object({{"heartbeat", hub_.GetOptions().heartbeatSeconds}})}});
    Send(PomeloNet::PKG_HANDSHAKE, Pomelo::Common::EncodingUTF8::GetBytes(reply.Write())->Used());
  } else if (package.type == PomeloNet::PKG_HEARTBEAT) {
    Send(PomeloNet::PKG_HEARTBEAT, {});
  } else if (package.type == PomeloNet::PKG_DATA) {
    try {
      const PomeloNet::Message message = codec_.decode(package.body);
      hub_.OnMessage(*this, message.id, message.route, message.data);
    } catch (const std::exception& error) {
      engine::Log::Error("Connection {0}: {1}", number, error.what());
    }
  }
}

// Encodes a push, and replaces its route by the request's id: that is how a response looks.
void PackageClient::Respond(uint32_t id, const std::string& route, const Json& body) {
  const MemoryPool::Frame frame;
  const std::span<const uint8_t> push = codec_.encode(route, 0, PomeloNet::MSG_PUSH, body)->Used();
  const bool compressed = (push[0] & PomeloNet::MessageProtocol::MSG_Route_Mask) != 0;
  Data message{PomeloNet::MSG_RESPONSE << 1};
  // Seven bits per byte, lowest first; a set high bit says that more follow. 300 becomes 0xAC,
  // 0x02.
  for (; id > 0x7F; id >>= 7) message.push_back(static_cast<uint8_t>(id | 0x80));
  message.push_back(static_cast<uint8_t>(id));
  // Skips the flag byte and the route, which is two bytes when compressed, else a length byte and
  // the text. After a route of 22 characters the body begins at 24.
  const auto rest = push.subspan(compressed ? 3 : size_t{2} + push[1]);
  message.insert(message.end(), rest.begin(), rest.end());
  Send(PomeloNet::PKG_DATA, message);
}

void PackageClient::Push(const std::string& route, const Json& body) {
  const MemoryPool::Frame frame;
  Send(PomeloNet::PKG_DATA, codec_.encode(route, 0, PomeloNet::MSG_PUSH, body)->Used());
}

void PackageClient::Kick() {
  Send(PomeloNet::PKG_KICK, {});
}

void PackageClient::Send(PomeloNet::PackageType type, std::span<const uint8_t> body) {
  if (!IsOpen()) return;
  Data passedOn;
  // This can change the size, so it must come before the header is built. passedOn is declared
  // outside because body points into it from here on.
  if (type == PomeloNet::PKG_DATA) body = passedOn = PassOnUnread(body);
  Data package{static_cast<uint8_t>(type), static_cast<uint8_t>(body.size() >> 16),
               static_cast<uint8_t>(body.size() >> 8), static_cast<uint8_t>(body.size())};
  package.insert(package.end(), body.begin(), body.end());
  Write(std::move(package));
}

}  // namespace game_server
