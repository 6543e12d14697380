#include "lobby/home/HomeStrip.h"

#include "app/util/Lists.h"
#include "lobby/home/HomeButtonView.h"
#include "platform/input/Input.h"
#include "ui/DialogPassage.h"

namespace client {

void HomeStrip::Describe(platform::Description& d) { d.Bind<&HomeStrip::Entries>(); }

void HomeStrip::Init(std::function<std::vector<const HomeEntry*>()> find) {
    findEntries = std::move(find);
    HomeEntries::Get().changed.Add(*this, &HomeStrip::Render);
    Render();
}

void HomeStrip::Render() {
    if (HomeEntries::Get().isTutorialRunning()) return; // the lesson may point at an entry
    const auto visible = findEntries();
    if (visible != shownEntries) { // entries move, so another one may lie under the finger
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
        if (!created->second) continue; // the layout is missing, which is logged already
        if (entry->button) created->second->Get<HomeButtonView>()->Refresh();
        created->second->SetActive(true);
        created->second->SetAsLastSibling(); // keeps the order of the places
    }
    node->SetActive(!visible.empty());
}

} // namespace client
