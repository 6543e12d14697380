#include "lobby/home/HomeStrip.h"

#include "app/util/Lists.h"
#include "lobby/home/HomeButtonView.h"
#include "platform/input/Input.h"
#include "ui/DialogPassage.h"

namespace client {

void HomeStrip::Describe(platform::Description& d) { d.Bind<&HomeStrip::Entries>(); }

void HomeStrip::Init(std::function<std::vector<const HomeEntry*>()> wanted) {
    wantedEntries = std::move(wanted);
    HomeEntries::Get().changed.Add(*this, &HomeStrip::Render);
    Render();
}

void HomeStrip::Render() {
    if (HomeEntries::Get().isLessonRunning()) return; // which may point at something here
    const auto wanted = wantedEntries();
    if (wanted != shown) { // others lie under the finger then
        if (platform::Input::Get().IsAnythingHeld()) return;
        if (!made.empty()) LetTouchesRestOn(*node);
        shown = wanted;
    }
    for (const auto& [entry, shown] : made)
        if (shown && !Contains(wanted, entry)) shown->SetActive(false);
    for (const HomeEntry* entry : wanted) {
        const auto [place, isNew] = made.try_emplace(entry);
        if (isNew) {
            place->second = platform::Assets::Get().Create(entry->layout, Entries.Get());
            if (entry->button && place->second) place->second->Get<HomeButtonView>()->Init(entry->button);
        }
        if (!place->second) continue; // there is no such layout, which was logged
        if (entry->button) place->second->Get<HomeButtonView>()->Refresh();
        place->second->SetActive(true);
        place->second->SetAsLastSibling(); // the order is that of the places
    }
    node->SetActive(!wanted.empty());
}

} // namespace client
