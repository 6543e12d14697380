// The program. Runs the game in a window, lets a script play it, or takes pictures of it.
#include "ads/videos/RewardedVideo.h"
#include "app/GameConstants.h"
#include "app/net/ServiceClient.h"
#include "app/util/TempFolder.h"
#include "economy/store/Store.h"
#include "game/Game.h"
#include "lobby/notifications/PushNotificationPromptDialog.h"
#include "main/Gallery.h"
#include "main/Options.h"
#include "platform/core/Files.h"
#include "platform/core/Headless.h"
#include "platform/core/TestDate.h"
#include "platform/devices/DeviceBridge.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"
#include "platform/devices/MessageHub.h"
#include "platform/net/HttpClient.h"
#include "platform/run/Driver.h"
#include "platform/run/ProfileLock.h"
#include "platform/run/WindowLoop.h"
#include "platform/scene/Engine.h"
#include "platform/scene/FieldTypes.h"
#include "platform/sound/Sound.h"
#include "services/reporting/Reporting.h"
#include "social/profile/PictureUpload.h"
#include "ui/DeveloperHook.h"
#include "ui/dialogs/ShareDialog.h"
#include "ui/Sample.h"

#include <unicode/locid.h>

using namespace platform;

namespace {

std::filesystem::path DefaultProfile() {
    const char *data = std::getenv("XDG_DATA_HOME"), *home = std::getenv("HOME");
    const std::filesystem::path base = data && *data ? data : fmt::format("{}/.local/share", home ? home : ".");
    return base / "quibblets";
}

void UseDesktopLanguage() {
    const icu::Locale& desktop = icu::Locale::getDefault();
    if (*desktop.getVariant()) return; // without a language setting, the locale is "en_US_POSIX"
    const auto locale = fmt::format("{}_{}", desktop.getLanguage(), desktop.getCountry());
    Devices::Get().bridge.Script("DeviceHost.Facts", {.answer = {{"locale", locale}}});
}

void ScriptDevice(const std::filesystem::path& file) {
    const auto text = ReadFile(file);
    if (!text) throw std::runtime_error(text.error());
    json::error_code parseError;
    const json::value script = json::parse(*text, parseError);
    try {
        if (parseError) throw std::runtime_error(parseError.message());
        Devices::Get().bridge.Script(script.as_object());
    } catch (const std::exception& error) {
        throw std::runtime_error(fmt::format("{}: {}", file.string(), error.what()));
    }
}

/// Returns the name of the screen preset. By default, a game in a window uses a shorter screen that fits a desktop
/// monitor.
std::string ScreenOf(const Options& options) {
    if (options.Has("--screen")) return options.Value("--screen");
    const bool isPicture = options.Has("--headless") || options.Has("--shot") || options.Has("--gallery");
    return isPicture ? "phone" : "short";
}

/// Creates the simulated device, which keeps its data in `folder`.
void SetUpDevice(const Options& options, const std::filesystem::path& folder) {
    DeviceBridge& bridge = Devices::Use({folder}).bridge;
    UseDesktopLanguage();
    if (options.Has("--language")) {
        UErrorCode status = U_ZERO_ERROR;
        icu::Locale::setDefault(icu::Locale(options.Value("--language").c_str()), status); // for dates and numbers
        bridge.Script("DeviceHost.Facts", {.answer = {{"locale", options.Value("--language")}}});
    }
    const std::string screen = ScreenOf(options);
    if (!DeviceFacts::ForPreset(screen)) throw std::runtime_error(fmt::format("there is no screen preset {}", screen));
    bridge.Script("DeviceHost.Preset", {.answer = json::string(screen)});
    if (options.Has("--device")) ScriptDevice(options.Value("--device"));
}

const client::Sample& FindSample(std::string_view name) {
    const auto found = client::Samples::Find(name);
    if (found.size() == 1) return *found.front();
    std::string names;
    for (const client::Sample* sample : found.empty() ? client::Samples::All() : found) names += sample->name + "\n";
    throw DriveError(fmt::format("{} sample is named {}; available samples:\n{}",
                                 found.empty() ? "no" : "more than one", name, names));
}

void OpenLink(std::string_view url) {
    if (!Devices::Get().messages.OpenLink(std::string(url)))
        throw DriveError(fmt::format("{} is not a link to the game", url));
}

/// Returns the window's title. It names the profile, so that the windows of two players can be told apart.
std::string TitleOf(const Options& options) {
    const std::string player = std::filesystem::path(options.Value("--profile")).filename().string();
    return player.empty() ? "Quibblets" : fmt::format("Quibblets: {}", player);
}

/// Makes each frame wait up to 16 ms for pending requests. Without a window, the game would otherwise run too fast for
/// the service.
void SetServiceFrameWait() { HttpClient::Get().SetFrameWait(std::chrono::milliseconds(16)); }

void StepHeadless(Engine& engine) {
    engine.Step();
    WaitForBackgroundThreads();
}

void TakeGalleryFromOptions(Engine& engine, const Options& options) {
    SetServiceFrameWait();
    std::optional<Vec2> laterScreen;
    if (options.Has("--then")) {
        const auto laterDevice = DeviceFacts::ForPreset(options.Value("--then"));
        if (!laterDevice)
            throw std::runtime_error(fmt::format("there is no screen preset {}", options.Value("--then")));
        laterScreen = Vec2{float(laterDevice->screenWidth), float(laterDevice->screenHeight)};
    }
    TakeGallery(engine, options.Value("--gallery"), options.Values("--gallery").subspan(1), laterScreen);
}

/// Shows the system dialogs of a phone in the window, unless a script answers them.
void EnableSystemDialogs(WindowLoop& window) {
    client::SimulateConsentForms();
    client::SimulateNotifications();
    client::SimulateStoreSheets();
    client::SimulateShareSheets();
    client::SimulatePictureChooser();
    window.fileDropped = &client::DropPicture;
    client::SimulateAds();
}

/// Adds the game's own steps to the script driver. The callback runs a frame.
void AddSteps(Driver& driver, const Options& options, std::function<void()> runFrame) {
    driver.steps["open"] = [runFrame = std::move(runFrame)](std::string_view name) {
        client::OpenSample(Engine::Get(), FindSample(name));
        while (!client::IsSampleOpen()) runFrame();
    };
    driver.steps["link"] = &OpenLink;
    driver.steps["away"] = [](std::string_view text) {
        double seconds = 0;
        if (!ReadValue(text, seconds) || seconds < 0)
            throw DriveError(fmt::format("{} is not a time in seconds", text));
        Engine::Get().Pause();
        Engine::Get().Resume(Seconds(seconds));
    };
    driver.steps["developer"] = [&options](std::string_view) {
        if (!options.Has("--developer") || !client::DeveloperHook::Open)
            throw DriveError("the developer tools need --developer and a build that contains them");
        client::DeveloperHook::Open();
    };
}

std::unique_ptr<WindowLoop> OpenWindow(const Options& options, const ProfileLock& lock) {
    auto window = std::make_unique<WindowLoop>(TitleOf(options).c_str(), options.Has("--screen"));
    if (!options.Has("--drive")) EnableSystemDialogs(*window);
    window->toolsKeyPressed = client::DeveloperHook::Open;
    window->takeActivation = [&lock] {
        const auto link = lock.TakeActivation();
        if (link && !link->empty()) Devices::Get().messages.OpenLink(*link);
        return link.has_value();
    };
    window->whilePaused = client::ContinueUpload;
    Sound::Use(OpenSound(AssetsFolder() / "Sounds"));
    return window;
}

void RunGame(Engine& engine, const Options& options, const ProfileLock& lock) {
    if (options.Has("--developer") && client::DeveloperHook::Open) client::GameConstants::IsReleaseBuild = false;
    client::StartGame(engine);
    if (options.Has("--open")) client::OpenSample(engine, FindSample(options.Value("--open")));
    if (options.Has("--link")) OpenLink(options.Value("--link"));

    std::unique_ptr<WindowLoop> window;
    if (!options.Has("--headless") && !options.Has("--shot")) {
        window = OpenWindow(options, lock);
    } else {
        // Lets the date advance with the frames, so that a script can reach the next day.
        SetTestDate(UtcClock::now());
        SetServiceFrameWait();
    }
    const auto runFrame = [&] {
        if (!window) return StepHeadless(engine);
        if (engine.IsQuitting()) throw DriveError("the game quit before the end of the script");
        window->Step();
    };
    Driver driver(runFrame);
    AddSteps(driver, options, runFrame);
    if (options.Has("--drive")) driver.RunFile(options.Value("--drive"));
    if (options.Has("--shot")) {
        engine.RunUntilIdle(Seconds(20));
        driver.TakeScreenshot(options.Value("--shot"));
    }
    if (options.Has("--drive") || options.Has("--shot"))
        engine.Quit(); // also saves the game
    else if (window)
        window->Run();
    while (!engine.IsQuitting()) StepHeadless(engine);
    window.reset();
    client::FinishUpload();
}

/// Runs the program with these options. Returns false only if --compare has found differences. All other failures
/// throw.
bool Run(const Options& options) {
    if (options.Has("--compare"))
        return CompareGalleries(options.Values("--compare")[0], options.Values("--compare")[1]);
    if (options.Has("--open") && options.Value("--open").empty()) {
        for (const client::Sample* sample : client::Samples::All()) fmt::print("{}\n", sample->name);
        return true;
    }
    std::optional<client::TempFolder> tempProfile; // samples use a new, temporary profile
    if (!options.Has("--profile") && (options.Has("--open") || options.Has("--gallery"))) tempProfile.emplace();
    const std::filesystem::path chosenProfile = options.Value("--profile");
    const std::filesystem::path profile = tempProfile             ? tempProfile->Path()
                                          : chosenProfile.empty() ? DefaultProfile()
                                                                  : chosenProfile;
    std::filesystem::create_directories(profile);
    ProfileLock lock(profile);
    if (!lock.IsMine()) lock.ActivateOwner(options.Value("--link"));
    if (!lock.IsMine()) {
        if (options.Has("--link")) return true; // ActivateOwner has passed the link to the running game
        throw std::runtime_error(
            "The game is already running with this profile. Use another --profile to start a second one.");
    }
    SetUpDevice(options, profile);
    client::SetApiHost(options.Value("--backend"));
    const DeviceFacts facts = Devices::Get().host.Facts();
    Engine engine({.screen = {float(facts.screenWidth), float(facts.screenHeight)}});
    if (options.Has("--gallery"))
        TakeGalleryFromOptions(engine, options);
    else
        RunGame(engine, options, lock);
    return true;
}

} // namespace

int main(int count, char** arguments) {
    const auto options = Options::Read({arguments, std::size_t(count)});
    if (!options || options->Has("--help")) {
        fmt::print(options ? stdout : stderr, "{}{}", options ? "" : options.error() + "\n\n", Options::usage);
        return options ? 0 : 2;
    }
    try {
        return Run(*options) ? 0 : 1;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
