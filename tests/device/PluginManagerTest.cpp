/*
 * Runs the plugin manager with two small plugins and checks loading, calls by name, callbacks and
 * removal. The fixture registers the types first and then lets Init create what the app data
 * lists, so a plugin's name leads to its type: "Speak" to "VTPlugin.SpeakPlugin". Calls come from
 * Lua with a table or from C++ with a map or a list of arguments.
 */
#include "device/plugins/PluginManager.h"

#include "launcher/identity/AppData.h"
#include "tests/device/DeviceFixture.h"

namespace {

using engine::Value;

class SpeakPlugin : public device::BasePlugin {
 public:
  static void Describe(engine::TypeBuilder<SpeakPlugin>& type) {
    type.Name("VTPlugin.SpeakPlugin").Base<device::BasePlugin>();
    type.Methods<&SpeakPlugin::Speak, &SpeakPlugin::Add, &SpeakPlugin::Leave>();
  }
  std::string Speak(const Value& data) {
    // Without a "word" in the data the plugin answers "nothing", which tells a test that the call
    // arrived with no word.
    const std::string word = GetObjectData<std::string>(data, "word").value_or("nothing");
    OnCallback("Speak", Value::Of("heard " + word));
    return word;
  }
  int32_t Add(int32_t a, int32_t b) { return a + b; }
  // Removes itself under its own pluginName, so that name must equal the one it was registered
  // with.
  void Leave(const Value&) { device::PluginManager::UnregisterPlugin(pluginName); }
};

class FailingPlugin final : public SpeakPlugin {
 public:
  static void Describe(engine::TypeBuilder<FailingPlugin>& type) {
    type.Name("VTPlugin.FailingPlugin").Base<SpeakPlugin>();
  }
  // Throws out of Init, to show that the manager drops this plugin and goes on.
  void Init(const std::string&) override { throw std::runtime_error("no network"); }
};

class PluginManagerTest : public DeviceFixture {
 protected:
  PluginManagerTest() {
    engine::Registry::Add<SpeakPlugin>();
    engine::Registry::Add<FailingPlugin>();
    // Foo has no type and Failing throws. Both stand before Speak, so Speak loads only if the
    // manager goes on after each kind of failure.
    launcher::AppData::appDataInfo.plugins = {"Foo", "Failing", "Speak"};
    device::PluginManager::Init();
  }
  ~PluginManagerTest() override {
    // Runs before the base fixture destroys the Lua state that script callbacks belong to.
    device::PluginManager::Reset();
    launcher::AppData::appDataInfo.plugins.clear();
  }
};

TEST_F(PluginManagerTest, OnePluginThatFailsStopsNoOther) {
  EXPECT_TRUE(device::PluginManager::inited);
  EXPECT_FALSE(device::PluginManager::HasPlugin("Foo"));
  EXPECT_FALSE(device::PluginManager::HasPlugin("Failing"));
  EXPECT_TRUE(device::PluginManager::HasPlugin("Speak"));
}

TEST_F(PluginManagerTest, AnswersScriptsByTheLatestCallback) {
  Run("got = ''; function Note(answer) got = got .. answer .. ';' end");
  EXPECT_EQ(Run("return PluginManager.CallPluginFunction('Speak', 'Speak', {word = 'hi', callback = Note})"),
            "hi");
  EXPECT_EQ(Run("return got"), "heard hi;");
  EXPECT_EQ(Run("return PluginManager.CallPluginFunction('Speak', 'Speak', {})"), "nothing");
  // This call brought no callback, and the one from the call before is not used in its place, so
  // got is unchanged.
  EXPECT_EQ(Run("return got"), "heard hi;");
  Run("PluginManager.RegisterPluginCallback('Speak', 'Speak', Note)");
  // Calls the plugin's method directly; its OnCallback still finds the function registered by
  // name.
  Run("PluginManager.GetPluginInstance('Speak'):Speak({word = 'ho'})");
  EXPECT_EQ(Run("return got"), "heard hi;heard ho;");
  EXPECT_EQ(Run("return PluginManager.CallPluginFunction('Speak', 'Missing', {callback = Note})"), "");
}

TEST_F(PluginManagerTest, AnswersTheProgram) {
  std::string heard;
  const device::PluginManager::Callback note = [&](const Value& answer) { heard = answer.ToText(); };
  const device::PluginData data = {{"callback", Value::Of(note)}, {"word", Value::Of("hi")}};
  EXPECT_EQ(device::PluginManager::CallPluginFunction("Speak", "Speak", data).ToText(), "hi");
  EXPECT_EQ(heard, "heard hi");
  // A list is matched to the parameters one by one, here the two numbers of Add.
  const Value numbers[] = {Value::Of(int32_t{2}), Value::Of(int32_t{3})};
  EXPECT_EQ(device::PluginManager::CallPluginFunction("Speak", "Add", numbers).ToInt32(), 5);
  const Value texts[] = {Value::Of("2"), Value::Of("3")};
  // Texts are not converted to numbers: the call gives no value instead of 5.
  EXPECT_TRUE(device::PluginManager::CallPluginFunction("Speak", "Add", texts).IsNone());
}

TEST_F(PluginManagerTest, PluginsMayLeaveWhileAllAreCalled) {
  const auto second = engine::TypeOf<SpeakPlugin>().Create();
  auto* const plugin = static_cast<SpeakPlugin*>(second.get());
  plugin->pluginName = "Second";
  // The empty owner makes a shared_ptr that points to the plugin without owning it. second keeps
  // the object alive, and has to until the entry is gone.
  device::PluginManager::RegisterPlugin("Second", {std::shared_ptr<void>(), plugin});
  const engine::LogCapture log;
  // An empty plugin name addresses all plugins. Each removes itself during the call, so the
  // manager must cope with its list changing meanwhile; Speak and Second make the two in the log.
  Run("PluginManager.CallPluginFunction('', 'Leave', {})");
  EXPECT_TRUE(log.Contains("CallPlugin(, Leave, ...) handled times: 2"));
  EXPECT_FALSE(device::PluginManager::HasPlugin("Speak"));
}

}  // namespace
