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
    if (HomeEntries::Get().isLessonRunning()) return; // the lesson may point at an entry
    const auto visible = findEntries();
    if (visible != shown) { // entries move, so another one may lie under the finger
        if (platform::Input::Get().IsAnyPointerDown()) return;
        if (!made.empty()) IgnoreTapsOnChange(*node);
        shown = visible;
    }
    for (const auto& [entry, shown] : made)
        if (shown && !Contains(visible, entry)) shown->SetActive(false);
    for (const HomeEntry* entry : visible) {
        const auto [place, isNew] = made.try_emplace(entry);
        if (isNew) {
            place->second = platform::Assets::Get().Create(entry->layout, Entries.Get());
            if (entry->button && place->second) place->second->Get<HomeButtonView>()->Init(entry->button);
        }
        if (!place->second) continue; // the layout is missing, which is logged already
        if (entry->button) place->second->Get<HomeButtonView>()->Refresh();
        place->second->SetActive(true);
        place->second->SetAsLastSibling(); // keeps the order of the places
    }
    node->SetActive(!visible.empty());
}

} // namespace client
