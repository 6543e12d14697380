#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace client {

struct DeveloperButton {
    std::string label;
    std::function<void()> tap;
    bool isDangerous = false;
};

/// A row on a page of the developer tools: a text and its buttons.
struct DeveloperRow {
    std::string text;
    std::vector<DeveloperButton> buttons;
};

/// Function that returns the rows of a page. It is called twice a second and after each tap, so that the displayed
/// values are up to date.
using DeveloperPage = std::function<std::vector<DeveloperRow>()>;

/// Function that changes the player. It runs as a command, so that the change is saved and logged.
using DeveloperAction = std::function<void(const game::AdminCommand&, game::CommandScope&)>;

/// The developer menu, which can bring the game into any state. Each feature adds its own buttons, pages and actions in
/// a file whose name ends in DevTools.cpp. Release builds contain neither these files nor this folder. Example:
///
///     const DeveloperTools teaBreakTools([](DeveloperTools& tools) {
///         tools.Button("Reset tea", [] { RunAction("ResetTea"); });
///         tools.Action("ResetTea", [](const auto&, game::CommandScope& scope) { scope.player.record.clear_tea(); });
///     });
class DeveloperTools {
public:
    explicit DeveloperTools(std::function<void(DeveloperTools&)> add);

    /// Buttons of the group `Rare` are hidden until the developer taps "SHOW MORE".
    enum class ButtonGroup { Common, Other, Rare };
    void Button(std::string label, std::function<void()> tap, ButtonGroup group = ButtonGroup::Other,
                bool isDangerous = false);
    /// Adds a page, and a button that opens it.
    void Page(std::string title, DeveloperPage page, ButtonGroup group = ButtonGroup::Other, bool isDangerous = false);
    /// Adds rows of information to the first page, below its buttons.
    void Facts(DeveloperPage page) { facts.push_back(std::move(page)); }
    void Action(std::string name, DeveloperAction action) { actions[std::move(name)] = std::move(action); }

    static const DeveloperTools& All();
    std::map<ButtonGroup, std::vector<DeveloperButton>> buttons;
    std::map<std::string, DeveloperPage, std::less<>> pages;
    std::string pageScrolledToEnd; // title of a page that is scrolled to its end when it opens
    std::vector<DeveloperPage> facts;
    std::map<std::string, DeveloperAction, std::less<>> actions;

private:
    DeveloperTools() = default;
};

/// Runs a registered action as a command.
void RunAction(std::string name, int argument = 0, int secondArgument = 0);
/// Type of the on-screen keyboard that has only digits.
constexpr int numberPad = 4;
/// Asks for a number and passes it to `onNumber`. Ignores invalid input.
platform::Task<void> AskNumber(std::function<void(int)> onNumber);

} // namespace client
