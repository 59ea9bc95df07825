/*
 * Checks that MaskSecrets replaces the values of secret keys in JSON, in JSON held inside a string
 * and in URL queries.
 */
#include "net/log/SecretMask.h"

#include <gtest/gtest.h>

namespace net {
namespace {

TEST(MaskSecrets, HidesNamedValuesOnly) {
  // Key names match whole and regardless of these capitals, so tokens stays. An escaped quote does
  // not end a value, and a value cut short is masked to the end.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"uid":7,"token":"a\"b","name":"x"})", R"({"uid":7,"token":"***","name":"x"})"},
      {R"({"access_Token" : "a,b}", "pwd":"c"})", R"({"access_Token" : "***", "pwd":"***"})"},
      {R"({"body":"{\"passWord\":\"a\\\"b\",\"n\":1}"})", R"({"body":"{\"passWord\":\"***\",\"n\":1}"})"},
      {R"({"token":"cut off)", R"({"token":"***)"},
      {R"({"tokens":12,"text":"token","secretCd":"3"})", R"({"tokens":12,"text":"token","secretCd":"3"})"},
      {"http://a:1/b?x=1&token=abc&y=2", "http://a:1/b?x=1&token=***&y=2"},
      {R"("token":)", R"("token":)"},
      {"", ""},
  };
  for (const auto& [text, masked] : cases) EXPECT_EQ(MaskSecrets(text), masked);
}

}  // namespace
}  // namespace net
