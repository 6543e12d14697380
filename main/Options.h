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

Opens the game in a window. For playing:
  --profile FOLDER  plays as another player, whose progress and settings are kept in this folder
  --language CODE   of the device, such as ru_RU
  --screen NAME     phone, short or tablet
  --link URL        as if the player had tapped this link somewhere, such as https://play.tarnwick.example/47/ID
  --backend HOST:PORT
                    plays at this service instead of the one that QUIBBLETS_BACKEND names

For looking into it:
  --headless        without a window; the game's time runs as fast as it can
  --drive FILE      does what the script says, then ends: a step per line, such as
                    tap OKButton, drag Slot1 Tile_3_4, type hello, back, wait 2, tree, shot lobby.png,
                    away 86400 (the game is left for a day; without a window, where time is its own),
                    open ConfirmDialog, link https://..., developer (opens the tools of --developer)
  --shot FILE       without a window: a picture of the first screen that comes to rest
  --open [SAMPLE]   begins with a screen that is filled for looking at it; without a name it lists them
  --gallery FOLDER [SAMPLE...]
                    without a window: a picture of every sample, or of those of that name or folder
  --then NAME       with --gallery: each sample gets this screen while it is open
  --compare FOLDER FOLDER
                    names the pictures that differ between two galleries, and shows them side by side
  --developer       F12 or five fingers open the developer's tools; the release program has none
  --device FILE     the device answers as the file says, such as {"DeviceHost.Preset": {"answer": "tablet"},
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
