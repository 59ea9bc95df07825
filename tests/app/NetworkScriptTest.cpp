// Scripts that use the connection manager.
#include <gtest/gtest.h>

#include "engine/lua/LuaState.h"
#include "script_bridge/JsonTableHelper.h"
#include "tests/support/ConnectedGame.h"

namespace app {
namespace {

using engine::Json;

// A local server and a client driven from Lua go through a whole session: connect, ask, receive
// pushed events, disconnect, then ask again over a second transport. The script's callbacks append
// to the global text `notes`, and `awaits` runs the game until that text is long enough, compares
// it and empties it. The steps must keep their order, since later scripts use the globals and the
// connection that earlier ones left behind.
TEST(NetworkScript, ConnectsAndPlays) {
  game_server::GameServer::Options options;
  // The same three bytes as the key in the script below. The zero in the middle checks that the
  // key leaves Lua with its length and not as text that ends at the first zero.
  options.encryptKeys = {'k', 0, 0xFF};
  options.encryptType = "rc4";
  game_server::GameServer server(options);
  server.Handle("echo", [](auto&, const Json& body) { return body; });
  game_server::ConnectedGame player;
  engine::Registry::Add<script_bridge::JsonTableHelper>();
  engine::LuaState state;
  state.Get("_G").As<engine::ScriptTable>()->Set("port", engine::Value::Of(int32_t{server.GetTcpPort()}));
  state.Get("_G").As<engine::ScriptTable>()->Set("webPort",
                                                 engine::Value::Of(int32_t{server.GetSocketIoPort()}));
  const auto notes = [&] { return state.DoString("return notes", "=test")[0].ToText(); };
  const auto awaits = [&](const std::string& expected) {
    // The wait ends on length alone, so a wrong text that is long enough fails in the comparison.
    player.Until([&] { return notes().size() >= expected.size(); });
    EXPECT_EQ(notes(), expected);
    state.DoString("notes = ''", "=test");
  };

  state.DoString(R"(
    notes = ""
    function note(name) return function(a) notes = notes .. name .. tostring(a) .. " " end end
    message = JsonTableHelper.NewJsonObject()
    message.n = 5
    manager = PomeloClientManager.Instance
    client = manager:NewClient("127.0.0.1:" .. port, PomeloNet.NetworkProtocol.Tcp, function(code)
      notes = notes .. code .. " "
      manager:InitProtos(client, false)
      manager:SetEncrypt(client, "k\0\255", "rc4")
      manager:SetMainClient(client)
      manager:Connect(client, function(reply) notes = notes .. reply.code .. " " end)
    end))",
                 "=test");
  awaits("200 0 ");
  // `ms * 0` raises an error if no time is passed, yet keeps the answer at 5 + 0 = 5 however long
  // the request took.
  state.DoString(R"(
    manager:Request(client, "echo", message, function(answer, ms) note("answer")(answer.n + ms * 0) end)
    manager:RequestRaw(client, "echo", message, note("raw"))
    manager:Request("echo", message, note("main"))
    client:request("echo", message, note("direct")))",
                 "=test");
  awaits(R"(answer5 raw{"n":5} main{"n":5} direct{"n":5} )");
  state.DoString(R"(
    local id = manager:RegisterNetEventRaw(client, "news", note("never"))
    manager:UnregisterNetEvent(client, "news", id)
    manager:RegisterNetEvent(client, "news", note("news"))
    manager:RegisterNetEvent(client, client.EVENT_DISCONNECT or "disconnect", note("end")))",
                 "=test");
  server.ForAll([](auto& connection) { connection.Push("news", Json::Object()); });
  awaits("news{} ");
  state.DoString(
      "manager:Disconnect(manager.pomeloClient) manager:Request(client, 'echo', message, note(''))", "=test");
  awaits("end{} ");

  state.DoString(R"(
    web = manager:NewClient("127.0.0.1:" .. webPort, note("web"))
    manager:SetMainClient(web)
    manager:Request(web, "echo", message, function(answer) note("answer")(answer.n) end))",
                 "=test");
  awaits("web200 answer5 ");
}

}  // namespace
}  // namespace app
