/*
 * Checks which values are replaced by *** before a text is shown, in JSON, in JSON nested as a
 * string, in addresses and in loose log text. Names decide, not values, and the rest of the text
 * must stay as it was. The last test goes through the log itself to show that it masks without
 * being asked.
 */
#include "engine/base/SecretMask.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"

namespace engine {
namespace {

TEST(MaskSecrets, HidesNamedValuesOnly) {
  // Pairs of a text and its masked form. Quotes around a value stay, while numbers, lists and
  // objects are replaced whole, brackets included. Quotes and brackets inside strings don't end a
  // value, also one escape level deeper. A value that is cut off is masked to the end of the text.
  // null and nil stay, since they reveal nothing. In an address, the part before the last @ of the
  // host goes, but an @ after the path has begun is left alone.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"uid":7,"token":"a\"b","name":"x"})", R"({"uid":7,"token":"***","name":"x"})"},
      {R"({"access_Token" : "a,b}", "pwd":"c"})", R"({"access_Token" : "***", "pwd":"***"})"},
      {R"({"body":"{\"passWord\":\"a\\\"b\",\"n\":1}"})", R"({"body":"{\"passWord\":\"***\",\"n\":1}"})"},
      {R"({"token":"cut off)", R"({"token":"***)"},
      {R"({"token":12.5,"n":1,"pwd": -3e7})", R"({"token":***,"n":1,"pwd": ***})"},
      {R"({"tokens":["a]",{"b":"\"]"}],"n":1})", R"({"tokens":***,"n":1})"},
      {R"({"body":"{\"token\":{\"a\":\"}\\\"}\"},\"n\":1}"})", R"({"body":"{\"token\":***,\"n\":1}"})"},
      {R"({"token":[1,2)", R"({"token":***)"},
      {R"({"client_secret":"a","loginTicket":"b","sign":"c","userSign":"d"})",
       R"({"client_secret":"***","loginTicket":"***","sign":"***","userSign":"***"})"},
      {"http://a:1/b?sign=1&design=2", "http://a:1/b?sign=***&design=2"},
      {R"({"text":"token","secretCd":"3","signInDays":4,"design":5,"token":null})",
       R"({"text":"token","secretCd":"3","signInDays":4,"design":5,"token":null})"},
      {"http://a:1/b?deviceID=12&device=phone", "http://a:1/b?deviceID=***&device=phone"},
      {"http://a:1/b?x=1&token=abc&y=2", "http://a:1/b?x=1&token=***&y=2"},
      {R"("token":)", R"("token":)"},
      {"", ""},
      {R"(token = "a b" token: a1 x token="c)", R"(token = "***" token: *** x token="***)"},
      {"Authorization: Bearer ab x, password: ab", "Authorization: *** x, password: ***"},
      {"Session::Open2 Cookie: there is none, token: nil",
       "Session::Open2 Cookie: there is none, token: nil"},
      {"https://ann:p@ss@a.b:1/c?d=e@f http://a:1/b@c", "https://***@a.b:1/c?d=e@f http://a:1/b@c"},
  };
  for (const auto& [text, masked] : cases) EXPECT_EQ(MaskSecrets(text), masked);
}

TEST(MaskSecrets, KnowsWhatIsSecretFromWhatSoundsSo) {
  const auto member = [](const std::string& name, const char* value) {
    return "{\"" + name + "\":\"" + value + "\"}";
  };
  // A secret word counts at the start or end of a name and in different spellings.
  for (const char* name : {"session", "sessionId", "sid",      "authCode",   "authorization", "cookie",
                           "jwt",     "accessKey", "apiKey",   "encryptKey", "encryptKeys",   "verifyCode",
                           "smsCode", "idCard",    "realName", "phone",      "phoneNum",      "imei",
                           "mobile",  "email",     "birthday", "idfa",       "oaid",          "openId"})
    EXPECT_EQ(MaskSecrets(member(name, "x")), member(name, "***"));
  // timeInterval contains imei, gridCard contains idCard and inside contains sid, but not as whole
  // words. sessionCount and phoneModel begin with a secret word, yet their last word names
  // something harmless.
  for (const char* name : {"timeInterval", "gridCard", "sessionCount", "phoneModel", "inside", "microphone",
                           "emailCount", "mobileData"})
    EXPECT_EQ(MaskSecrets(member(name, "x")), member(name, "x"));
}

TEST(MaskSecrets, NoLineOfTheLogTellsThem) {
  const LogCapture log;
  // MaskSecrets isn't called here, so the masking must happen between Warning and the receiver of
  // the line.
  Log::Warning("OnJsonCallback data:>>{0}", R"({"loginToken":"abc"})");
  EXPECT_EQ(log.Lines().at(0).text, R"(OnJsonCallback data:>>{"loginToken":"***"})");
}

}  // namespace
}  // namespace engine
