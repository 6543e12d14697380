#include "devtools/DeveloperTools.h"

#include "app/util/StringUtils.h"
#include "devtools/AdminCommand.h"
#include "devtools/DeveloperDialog.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/FullScreenKeyboardDialog.h"

namespace client {

namespace {

std::vector<std::function<void(DeveloperTools&)>>& Additions() {
    static std::vector<std::function<void(DeveloperTools&)>> additions;
    return additions;
}

} // namespace

/// Returns the sort key of a button. Frequently used buttons come first, in a fixed order. All others follow in the
/// order in which they were added.
static auto GetButtonOrder(const DeveloperButton& button) {
    static constexpr std::array<std::string_view, 12> fixedOrder{
        "Forget Me", "Skip FTUE", "Experiments",   "Add Coins",    "Inventory",    "Toggle Ads",
        "Bind Adid", "Test Ads",  "Time Override", "Letter Cheat", "Achievements", "+x Turns"};
    return std::ranges::find(fixedOrder, button.label) - fixedOrder.begin();
}

DeveloperTools::DeveloperTools(std::function<void(DeveloperTools&)> add) { Additions().push_back(std::move(add)); }

const DeveloperTools& DeveloperTools::All() {
    static const DeveloperTools all = [] {
        DeveloperTools tools;
        for (const auto& add : Additions()) add(tools);
        std::ranges::stable_sort(tools.buttons[ButtonGroup::Common], {}, &GetButtonOrder);
        return tools;
    }();
    return all;
}

void DeveloperTools::Button(std::string label, std::function<void()> tap, ButtonGroup group, bool isDangerous) {
    buttons[group].push_back({std::move(label), std::move(tap), isDangerous});
}

void DeveloperTools::Page(std::string title, DeveloperPage page, ButtonGroup group, bool isDangerous) {
    Button(title, [title] { DeveloperDialog::Display(title); }, group, isDangerous);
    pages.emplace(std::move(title), std::move(page));
}

void RunAction(std::string name, int argument, int secondArgument) {
    WrapErrors(Enqueue(game::CreateDevActionCommand(std::move(name), argument, secondArgument)));
}

platform::Task<void> AskNumber(std::function<void(int)> onNumber) {
    const auto entry = co_await FullScreenKeyboardDialog::Display("", numberPad);
    if (const auto number = ParseNumber<int>(entry.TextEntry); number && entry.DidSubmit) onNumber(*number);
}

} // namespace client
