#include "ui/places/NewsBadge.h"

#include "platform/scene/Canvas.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/Pace.h"

namespace client {

/// Limits how many badges are visible at the same time. If more badges are enabled, shows only the first ones.
struct NewsBadges : platform::Object {
    static NewsBadges& Get() {
        auto& instance = platform::Engine::Get().Part<NewsBadges>();
        if (!std::exchange(instance.isObservingHome, true))
            HomeEntries::Get().changed.Add(instance, &NewsBadges::UpdateVisibility);
        return instance;
    }

    void UpdateVisibility() {
        std::erase_if(badges, [](const auto& badge) { return !badge; });
        std::ranges::stable_sort(badges, {}, [](const auto& badge) { return badge->Order; });
        const int maxVisible = MaxNewsBadges();
        for (int i = 0; i < int(badges.size()); ++i)
            badges[std::size_t(i)]->node->GetOrAdd<platform::OpacityGroup>().opacity = i < maxVisible ? 1 : 0;
    }

    std::vector<platform::Ref<NewsBadge>> badges;
    bool isObservingHome = false;
};

void NewsBadge::OnEnabled() {
    NewsBadges::Get().badges.emplace_back(*this);
    NewsBadges::Get().UpdateVisibility();
}

void NewsBadge::OnDisabled() {
    std::erase_if(NewsBadges::Get().badges, [this](const auto& badge) { return badge.Get() == this; });
    NewsBadges::Get().UpdateVisibility();
}

} // namespace client
