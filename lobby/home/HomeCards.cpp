#include "lobby/home/HomeCards.h"

#include "app/util/Lists.h"
#include "lobby/HomeEntries.h"

namespace client {

void HomeCards::Describe(platform::Description& d) { d.Bind<&HomeCards::Cards>(); }

void HomeCards::Init() {
    HomeEntries::Get().changed.Add(*this, &HomeCards::Render);
    Render();
}

void HomeCards::Render() {
    const auto wanted = HomeEntries::Get().Wanted<HomeCard>();
    for (const auto& [entry, card] : made)
        if (card && !Contains(wanted, entry)) card->SetActive(false);
    for (const HomeEntry* entry : wanted) {
        const auto [place, isNew] = made.try_emplace(entry);
        if (isNew) place->second = platform::Assets::Get().Create(entry->layout, Cards.Get());
        if (!place->second) continue; // there is no such layout, which was logged
        place->second->SetActive(true);
        place->second->SetAsLastSibling(); // the order is that of the places
    }
    node->SetActive(!wanted.empty());
}

} // namespace client
