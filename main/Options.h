#pragma once

#include <expected>
#include <map>
#include <span>
#include <string>
#include <vector>

/// The command line: each option with its values.
class Options {
public:
    static constexpr const char* usage = R"(quibblets [options]

Opens the game in a window. Options for playing:
  --profile FOLDER  plays as another player, whose progress and settings are kept in FOLDER
  --language CODE   language of the device, such as ru_RU
  --screen NAME     shape of the screen: phone, short or tablet
  --link URL        opens this link, as if the player had tapped it outside the game; for example
                    https://play.tarnwick.example/47/ID
  --backend HOST:PORT
                    connects to this service instead of the one in QUIBBLETS_BACKEND

Options for development:
  --headless        runs without a window, as fast as possible
  --drive FILE      runs the steps in FILE, one per line, then exits. Examples of steps:
                    tap OKButton, drag Slot1 Tile_3_4, type hello, back, wait 2, tree, shot lobby.png,
                    away 86400 (suspends the game for a day; use with --headless), open ConfirmDialog,
                    link https://..., developer (opens the developer tools; needs --developer)
  --shot FILE       saves a picture of the first screen that has finished its animations; without a window
  --open [SAMPLE]   opens a screen with sample data; lists all samples if SAMPLE is missing
  --gallery FOLDER [SAMPLE...]
                    saves pictures of all samples, or of those with these names or in these folders; without a window
  --then NAME       with --gallery: changes the shape of the screen to NAME after opening each sample
  --compare FOLDER FOLDER
                    lists the pictures that differ between two galleries, and shows them side by side
  --developer       opens the developer tools with F12 or five fingers; release builds have none
  --device FILE     overrides answers of the device, such as {"DeviceHost.Preset": {"answer": "tablet"},
                    "ProductStore.Buy": {"answer": false}}
)";

    static std::expected<Options, std::string> Read(std::span<char*> arguments);

    bool Has(std::string_view option) const { return values.contains(option); }
    /// Returns the first value of the option; empty for none.
    std::string Value(std::string_view option) const;
    std::span<const std::string> Values(std::string_view option) const;

private:
    std::map<std::string, std::vector<std::string>, std::less<>> values;
};
