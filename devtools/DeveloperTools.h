#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace client {

struct DeveloperButton {
    std::string label;
    std::function<void()> tap;
    bool isDangerous = false;
};

/// A line of a page: what it says, and what can be done about it.
struct DeveloperRow {
    std::string text;
    std::vector<DeveloperButton> buttons;
};

/// Asked again twice a second and after each tap, so its values are live.
using DeveloperPage = std::function<std::vector<DeveloperRow>()>;

/// What developers do to a player. It runs as a command, so that it is saved and told like everything else.
using DeveloperAction = std::function<void(const game::AdminCommand&, game::CommandScope&)>;

/// Every state of the game, two taps away. A feature adds its own buttons, pages and actions in a file of its folder
/// whose name ends in DevTools.cpp; the release program has neither these files nor this folder:
///
///     const DeveloperTools teaBreakTools([](DeveloperTools& tools) {
///         tools.Button("Reset tea", [] { RunAction("ResetTea"); });
///         tools.Action("ResetTea", [](const auto&, game::CommandScope& scope) { scope.player.record.clear_tea(); });
///     });
class DeveloperTools {
public:
    explicit DeveloperTools(std::function<void(DeveloperTools&)> add);

    /// Rare ones wait behind "SHOW MORE".
    enum class Place { Common, Other, Rare };
    void Button(std::string label, std::function<void()> tap, Place place = Place::Other, bool isDangerous = false);
    /// A button that opens it.
    void Page(std::string title, DeveloperPage page, Place place = Place::Other, bool isDangerous = false);
    /// More lines of facts, below the buttons of the first page.
    void Facts(DeveloperPage more) { facts.push_back(std::move(more)); }
    void Action(std::string name, DeveloperAction action) { actions[std::move(name)] = std::move(action); }

    static const DeveloperTools& All();
    std::map<Place, std::vector<DeveloperButton>> buttons;
    std::map<std::string, DeveloperPage, std::less<>> pages;
    std::string opensAtEnd; // the page whose last line counts
    std::vector<DeveloperPage> facts;
    std::map<std::string, DeveloperAction, std::less<>> actions;

private:
    DeveloperTools() = default;
};

/// Runs one of the actions as a command.
void RunAction(std::string name, int argument = 0, int secondArgument = 0);
/// The keyboard that a phone offers for numbers.
constexpr int numberPad = 4;
/// Lets the developer type a number; nothing happens when it is none.
platform::Task<void> AskNumber(std::function<void(int)> use);

} // namespace client
