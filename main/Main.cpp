// The program: the game in a window, driven by a script, or as pictures.
#include "economy/store/Store.h"
#include "game/FeatureList.h"
#include "game/Game.h"
#include "platform/core/Files.h"
#include "platform/devices/DeviceDesk.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"
#include "platform/run/Driver.h"
#include "platform/run/Gallery.h"
#include "platform/run/WindowLoop.h"
#include "platform/scene/Engine.h"
#include "platform/sound/Sound.h"
#include "services/ServiceClient.h"

#include <unicode/locid.h>

using namespace platform;

namespace {

constexpr const char* usage = R"(quibblets [options]

Opens the game in a window, unless an option says otherwise:
  --headless        without a window; the game's time runs as fast as it can
  --drive FILE      does what the script says, then ends: a step per line, such as
                    tap OKButton, drag Slot1 Tile_3_4, type hello, back, wait 2, tree, shot lobby.png
  --shot FILE       without a window: a picture of the first screen that comes to rest
  --gallery         shows every widget on one page instead of the game
  --gallery FOLDER  without a window: a picture of every layout there is
  --profile FOLDER  keeps the player and all settings there instead of in the user's own folder
  --backend HOST:PORT  plays at this service instead of the one that QUIBBLETS_BACKEND names
  --device FILE     the device answers as the file says, such as {"DeviceHost.Preset": {"answer": "tablet"},
                    "ProductStore.Buy": {"answer": false}}
)";

std::filesystem::path DefaultProfile() {
    const char *data = std::getenv("XDG_DATA_HOME"), *home = std::getenv("HOME");
    const std::filesystem::path base = data && *data ? data : fmt::format("{}/.local/share", home ? home : ".");
    return base / "quibblets";
}

/// The device speaks the language of the desktop that it stands on.
void TakeDesktopLanguage() {
    const icu::Locale& desktop = icu::Locale::getDefault();
    if (*desktop.getVariant()) return; // "POSIX": it has not been told any
    const auto locale = fmt::format("{}_{}", desktop.getLanguage(), desktop.getCountry());
    Devices::Get().desk.Script("DeviceHost.Facts", {.answer = {{"locale", locale}}});
}

void ScriptDevice(const std::filesystem::path& file) {
    const auto text = ReadFile(file);
    if (!text) throw std::runtime_error(text.error());
    json::error_code broken;
    const json::value script = json::parse(*text, broken);
    try {
        if (broken) throw std::runtime_error(broken.message());
        Devices::Get().desk.Script(script.as_object());
    } catch (const std::exception& error) {
        throw std::runtime_error(fmt::format("{}: {}", file.string(), error.what()));
    }
}

struct Options {
    bool isHeadless = false, isHelp = false, isGallery = false;
    std::filesystem::path drive, shot, gallery, device, profile = DefaultProfile();
    std::string backend;

    static std::expected<Options, std::string> Read(std::span<char*> arguments) {
        Options options;
        for (std::size_t i = 1; i < arguments.size(); ++i) {
            const std::string_view name = arguments[i];
            const bool hasValue = i + 1 < arguments.size() && !std::string_view(arguments[i + 1]).starts_with("--");
            std::filesystem::path* file = name == "--drive"     ? &options.drive
                                          : name == "--shot"    ? &options.shot
                                          : name == "--gallery" ? &options.gallery
                                          : name == "--profile" ? &options.profile
                                          : name == "--device"  ? &options.device
                                                                : nullptr;
            if (name == "--backend" && hasValue)
                options.backend = arguments[++i];
            else if (file && hasValue)
                *file = arguments[++i];
            else if (name == "--gallery")
                options.isGallery = true;
            else if (file)
                return std::unexpected(fmt::format("{} needs a name", name));
            else if (name == "--headless")
                options.isHeadless = true;
            else if (name == "--help")
                options.isHelp = true;
            else
                return std::unexpected(fmt::format("there is no option {}", name));
        }
        return options;
    }
};

void Run(const Options& options) {
    std::filesystem::create_directories(options.profile);
    Devices::Use({options.profile});
    TakeDesktopLanguage();
    client::SetApiHost(options.backend);
    if (!options.device.empty()) ScriptDevice(options.device);
    Engine engine(Devices::Get().host.Facts().isTablet ? Engine::Options{.screen = {2048, 2732}} : Engine::Options());
    if (options.isGallery || !options.gallery.empty()) {
        client::RegisterFeatures();
        if (!options.gallery.empty()) return TakeGallery(options.gallery, "UI/Looks/Sky");
        engine.SetStart([] { ShowPage("UI/Gallery"); });
    } else {
        client::StartGame(engine);
    }

    std::unique_ptr<WindowLoop> window;
    if (!options.isHeadless && options.shot.empty()) window = std::make_unique<WindowLoop>("Quibblets");
    if (window && options.drive.empty()) client::ShowStoreSheets();
    if (window) Sound::Use(OpenSound(AssetsFolder() / "Sounds"));
    const auto stepInWindow = [&] {
        if (engine.IsQuitting()) throw DriveError("the game was closed before that");
        window->Step();
    };
    Driver driver(window ? stepInWindow : std::function<void()>());
    if (!options.drive.empty()) driver.RunFile(options.drive);
    if (!options.shot.empty()) {
        engine.RunUntilIdle(Seconds(20));
        driver.TakeShot(options.shot);
    }
    if (!options.drive.empty() || !options.shot.empty()) return engine.Quit(); // which saves
    if (window) return window->Run();
    while (!engine.IsQuitting()) engine.Step();
}

} // namespace

int main(int count, char** arguments) {
    const auto options = Options::Read({arguments, std::size_t(count)});
    if (!options || options->isHelp) {
        fmt::print(options ? stdout : stderr, "{}{}", options ? "" : options.error() + "\n\n", usage);
        return options ? 0 : 2;
    }
    try {
        Run(*options);
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
