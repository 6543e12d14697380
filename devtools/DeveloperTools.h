#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace client {

struct DeveloperButton {
    std::string label;
    std::function<void()> tap;
    bool isDangerous = false;
};

/// A row of a page: a text and its buttons.
struct DeveloperRow {
    std::string text;
    std::vector<DeveloperButton> buttons;
};

/// Returns the rows of a page. Called twice a second and after each tap, so that values stay up to date.
using DeveloperPage = std::function<std::vector<DeveloperRow>()>;

/// Changes the player. Runs as a command, so that the change is saved and logged.
using DeveloperAction = std::function<void(const game::AdminCommand&, game::CommandScope&)>;

/// The developer's menu, which can bring the game into any state. A feature adds its own buttons, pages and actions in
/// a file of its folder whose name ends in DevTools.cpp. Release builds contain neither these files nor this folder:
///
///     const DeveloperTools teaBreakTools([](DeveloperTools& tools) {
///         tools.Button("Reset tea", [] { RunAction("ResetTea"); });
///         tools.Action("ResetTea", [](const auto&, game::CommandScope& scope) { scope.player.record.clear_tea(); });
///     });
class DeveloperTools {
public:
    explicit DeveloperTools(std::function<void(DeveloperTools&)> add);

    /// Buttons of `Rare` are hidden behind "SHOW MORE".
    enum class ButtonGroup { Common, Other, Rare };
    void Button(std::string label, std::function<void()> tap, ButtonGroup group = ButtonGroup::Other,
                bool isDangerous = false);
    /// Adds a page, and a button that opens it.
    void Page(std::string title, DeveloperPage page, ButtonGroup group = ButtonGroup::Other, bool isDangerous = false);
    /// Adds rows of information below the buttons of the first page.
    void Facts(DeveloperPage more) { facts.push_back(std::move(more)); }
    void Action(std::string name, DeveloperAction action) { actions[std::move(name)] = std::move(action); }

    static const DeveloperTools& All();
    std::map<ButtonGroup, std::vector<DeveloperButton>> buttons;
    std::map<std::string, DeveloperPage, std::less<>> pages;
    std::string pageScrolledToEnd; // title of the page that opens scrolled to its end
    std::vector<DeveloperPage> facts;
    std::map<std::string, DeveloperAction, std::less<>> actions;

private:
    DeveloperTools() = default;
};

/// Runs a registered action as a command.
void RunAction(std::string name, int argument = 0, int secondArgument = 0);
/// The type of a phone's keyboard for numbers.
constexpr int numberPad = 4;
/// Asks for a number and passes it to `use`. Invalid input is ignored.
platform::Task<void> AskNumber(std::function<void(int)> use);

} // namespace client
