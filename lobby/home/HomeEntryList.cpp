#include "lobby/home/HomeEntryList.h"

#include "app/util/Lists.h"
#include "lobby/home/HomeButtonView.h"
#include "platform/input/Input.h"
#include "ui/DialogAnimations.h"

namespace client {

void HomeEntryList::Describe(platform::Description& d) { d.Bind<&HomeEntryList::Entries>(); }

void HomeEntryList::Init(std::function<std::vector<const HomeEntry*>()> find) {
    findEntries = std::move(find);
    HomeEntries::Get().changed.Add(*this, &HomeEntryList::Render);
    Render();
}

void HomeEntryList::Render() {
    // While a tutorial is running, changes nothing: the tutorial may point at an entry, which must not move.
    if (HomeEntries::Get().isTutorialRunning()) return;
    const auto visible = findEntries();
    if (visible != shownEntries) { // the entries will move, which must not happen while the player touches the screen
        if (platform::Input::Get().IsAnyPointerDown()) return;
        if (!createdEntries.empty()) IgnoreTapsOnChange(*node);
        shownEntries = visible;
    }
    for (const auto& [entry, widget] : createdEntries)
        if (widget && !Contains(visible, entry)) widget->SetActive(false);
    for (const HomeEntry* entry : visible) {
        const auto [created, isNew] = createdEntries.try_emplace(entry);
        if (isNew) {
            created->second = platform::Assets::Get().Create(entry->layout, Entries.Get());
            if (entry->button && created->second) created->second->Get<HomeButtonView>()->Init(entry->button);
        }
        if (!created->second) continue; // the layout does not exist, and the error was already logged
        if (entry->button) created->second->Get<HomeButtonView>()->Refresh();
        created->second->SetActive(true);
        created->second->SetAsLastSibling(); // keeps the widgets in the order of the entries
    }
    node->SetActive(!visible.empty());
}

} // namespace client
