/*
 * Runs scripts that pick a server from the configuration and request pages from a local HTTP
 * server. A request answers through a callback and is driven by polling the delegate that it
 * returns.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/base/Log.h"
#include "engine/lua/LuaState.h"
#include "launcher/identity/Const.h"
#include "net/PomeloClientManager.h"
#include "script_bridge/Types.h"
#include "tests/support/HttpServer.h"

namespace script_bridge {
namespace {

TEST(Servers, ScriptsChooseOneAndAskIt) {
  engine::Registry::Add<net::PomeloClientManager>();
  RegisterTypes();
  HttpServer server([](const std::string& request) {
    return HttpServer::Path(request) == "/hello" ? HttpServer::Reply("200 OK", "welcome")
                                                 : HttpServer::Reply("404 Not Found", "");
  });
  // The configuration is static and is emptied again below. With a single server in the list, any
  // key leads to it.
  launcher::Const::serverConfig = engine::Json::Parse(R"({"serverList": [{"ip": "10.0.0.7"}]})");
  engine::LuaState lua;
  EXPECT_EQ(lua.DoString("return KetamaHashHelper.GetServerIP('me')", "test").at(0).ToText(), "10.0.0.7");
  launcher::Const::serverConfig = {};

  const engine::LogCapture log;
  for (const auto& [path, expected] : {std::pair("/hello", "welcome"), {"/bye", ""}}) {
    const engine::Value url = engine::Value::Of(server.Url(path));
    // The script's global `text` shows whether the callback ran: after a 404 it must be empty and
    // no longer "nothing yet".
    const auto ended = lua.DoString(R"(return function(url)
      text = "nothing yet"
      return HttpHelper.RequestUrl(url, 10, function(answer) text = answer end) end)",
                                    "test")
                           .at(0)
                           .As<engine::ScriptFunction>()
                           .CallOne({&url, 1})
                           .As<engine::Delegate<bool()>>();
    while (!ended()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    // A finished request still says so when it is asked again.
    EXPECT_TRUE(ended());
    EXPECT_EQ(lua.Get("text").ToText(), expected);
  }
}

}  // namespace
}  // namespace script_bridge
