#include "app/util/TempFolder.h"
#include "platform/core/Log.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemServices.h"

#include <gtest/gtest.h>

namespace platform {

using namespace std::chrono_literals;

class DeviceTest : public testing::Test {
protected:
    ~DeviceTest() override { loop.CancelAllWaits(); }
    void Step(Seconds delta = 10ms) {
        loop.Advance(delta);
        loop.RunTimers();
    }

    MainLoop& loop = MainLoop::Get();
    client::TempFolder folder;
};

TEST_F(DeviceTest, SavedPreferencesSurviveARestart) {
    {
        Devices devices({folder.Path()});
        devices.store.preferences.SetFloat("MusicVolume", 1);
        devices.store.preferences.SetInt("Haptics", 2);
        devices.store.preferences.SetString("Locale", "pt-BR");
        devices.store.preferences.Save();
        devices.store.preferences.SetInt("Haptics", 0);
    }
    const Devices devices({folder.Path()});
    const Preferences& preferences = devices.store.preferences;
    EXPECT_EQ(preferences.GetFloat("MusicVolume", .5), 1);
    EXPECT_EQ(preferences.GetInt("Haptics", -1), 2);
    EXPECT_EQ(preferences.GetString("Locale"), "pt-BR");
    EXPECT_EQ(preferences.GetInt("Locale", 7), 7) << "a text does not count as a number";
    EXPECT_FALSE(devices.store.sharedPreferences.HasKey("Locale"));
    EXPECT_TRUE(exists(folder / "Preferences.json")) << "reading keeps the file";
}

TEST_F(DeviceTest, InvalidPreferencesFileIsRenamedAndIgnored) {
    std::ofstream(folder / "Preferences.json") << R"({"Haptics": 1)";
    Devices devices({folder.Path()});
    EXPECT_FALSE(devices.store.preferences.HasKey("Haptics"));
    EXPECT_EQ(ReadFile(folder / "Preferences.json.broken"), R"({"Haptics": 1)");
    devices.store.preferences.SetInt("Haptics", 1);
    EXPECT_TRUE(devices.store.preferences.Save());
    EXPECT_EQ(Devices({folder.Path()}).store.preferences.GetInt("Haptics"), 1);
}

TEST_F(DeviceTest, UnreadablePreferencesFileIsRenamedAndIgnored) {
    std::filesystem::create_directory(folder / "Preferences.json"); // unreadable, like a file of another user
    const LogRecorder log;
    const Devices devices({folder.Path()});
    EXPECT_EQ(log.Count("starting with no preferences"), 1);
    EXPECT_TRUE(exists(folder / "Preferences.json.broken"));
    EXPECT_TRUE(devices.store.preferences.Save());
}

TEST_F(DeviceTest, EachFolderHasItsOwnDeviceId) {
    const std::string id = Devices({folder.Path()}).host.DeviceId();
    EXPECT_EQ(id.size(), 32u);
    EXPECT_EQ(Devices({folder.Path()}).host.DeviceId(), id);
    EXPECT_NE(Devices().host.DeviceId(), id);
}

TEST_F(DeviceTest, ScriptedAnswersArriveInOrderAndInALaterFrame) {
    Devices devices;
    devices.bridge.Script(json::parse(R"({
        "DeviceHost.AdvertisingId": [{"answer": "a", "times": 2}, {"error": 3, "message": "refused", "delay": 500}],
        "DeviceHost.Facts": {"answer": {"memoryMB": 1024}},
        "absent": ["DeviceStore"]})")
                              .as_object());

    const auto first = devices.host.AdvertisingId(), second = devices.host.AdvertisingId();
    const auto refused = devices.host.AdvertisingId();
    const auto absent = devices.store.DownloadSize("font");
    loop.RunReady();
    EXPECT_FALSE(first.IsReady());
    Step();
    EXPECT_EQ(first.Result(), "a");
    EXPECT_EQ(second.Result(), "a");
    EXPECT_EQ(absent.Result().error().code, DeviceError::absent);
    EXPECT_FALSE(refused.IsReady());
    Step(500ms);
    ASSERT_FALSE(refused.Result());
    EXPECT_EQ(refused.Result().error().message, "refused");
    EXPECT_EQ(devices.bridge.CallsOf("DeviceHost.AdvertisingId").size(), 3u);

    EXPECT_EQ(devices.host.Facts().memoryMB, 1024);
    EXPECT_EQ(devices.host.Facts().model, DeviceFacts().model)
        << "facts that the script does not set keep their defaults";
    EXPECT_THROW(devices.bridge.Script({{"ProductStore.Bye", {{"answer", false}}}}), std::invalid_argument);
}

TEST_F(DeviceTest, ScriptsMayUseAFacilitysFormerName) {
    Devices devices;
    devices.bridge.Script(json::parse(R"({"SystemSheets.MayReadPictures": {"answer": false},
                                          "absent": ["SystemSheets"]})")
                              .as_object());
    EXPECT_FALSE(devices.systemServices.MayReadPictures());
    EXPECT_FALSE(devices.bridge.Has("SystemServices"));
}

TEST_F(DeviceTest, ScriptedAnswersTakePrecedenceOverResponders) {
    Devices devices;
    devices.bridge.Serve("DeviceHost.AdvertisingId", [](json::object) -> Task<DeviceResult<json::value>> {
        co_return json::value("from a dialog");
    });
    devices.bridge.Script("DeviceHost.AdvertisingId", {.answer = "scripted", .times = 1});
    const auto first = devices.host.AdvertisingId(), second = devices.host.AdvertisingId();
    Step();
    EXPECT_EQ(first.Result(), "scripted");
    EXPECT_EQ(second.Result(), "from a dialog");
}

} // namespace platform
