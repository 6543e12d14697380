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

DeveloperTools::DeveloperTools(std::function<void(DeveloperTools&)> add) { Additions().push_back(std::move(add)); }

const DeveloperTools& DeveloperTools::All() {
    static const DeveloperTools all = [] {
        DeveloperTools tools;
        for (const auto& add : Additions()) add(tools);
        return tools;
    }();
    return all;
}

void DeveloperTools::Button(std::string label, std::function<void()> tap, Place place, bool isDangerous) {
    buttons[place].push_back({std::move(label), std::move(tap), isDangerous});
}

void DeveloperTools::Page(std::string title, DeveloperPage page, Place place) {
    Button(title, [title] { DeveloperDialog::Display(title); }, place);
    pages.emplace(std::move(title), std::move(page));
}

void RunAction(std::string name, int argument, int secondArgument) {
    WrapErrors(Enqueue(game::CreateDevActionCommand(std::move(name), argument, secondArgument)));
}

platform::Task<void> AskNumber(std::function<void(int)> use) {
    const auto entry = co_await FullScreenKeyboardDialog::Display("", numberPad);
    if (const auto number = ParseNumber<int>(entry.TextEntry); number && entry.DidSubmit) use(*number);
}

} // namespace client
