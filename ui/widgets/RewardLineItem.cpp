#include "ui/widgets/RewardLineItem.h"

#include "app/util/Culture.h"
#include "state/ET.h"
#include "ui/Icons.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIUtils.h"

namespace client {

void RewardLineItem::Describe(platform::Description& d) {
    d.Bind<&RewardLineItem::Container, &RewardLineItem::QuantityLabel>();
    d.Optional<&RewardLineItem::IconContainer, &RewardLineItem::DiscountContainer, &RewardLineItem::DiscountLabel,
               &RewardLineItem::TimerContainer, &RewardLineItem::TimerLabel>();
}

void RewardLineItem::Hide() { SafeSetActive(Container, false); }

void RewardLineItem::CleanUp() {
    if (IconContainer) DestroyAllChildren(*IconContainer);
}

void RewardLineItem::Render(const game::Grant& grant) {
    SafeSetActive(Container, true);
    if (!RenderGrant(grant) && grant.grant_type() == game::LootTableGrant) RenderLootTable(grant.grant_subject_id());
}

bool RewardLineItem::RenderGrant(const game::Grant& grant) {
    SafeSetActive(DiscountContainer, false);
    SafeSetActive(TimerContainer, false);
    SafeSetText(TimerLabel, "");
    const auto showAmount = [this](std::string_view key, int amount) {
        SafeSetText(QuantityLabel, game::General, key, {{"amount", FormatNumber(amount)}});
    };
    switch (grant.grant_type()) {
    case game::ResourceGrant: showAmount("reward_amount", grant.grant_amount()); break;
    case game::RandomResourceGrant: showAmount("reward_amount", grant.max_amount()); break;
    case game::ExpiringResourceGrant:
        showAmount("reward_amount", grant.grant_amount());
        ShowTimer(grant);
        break;
    case game::DiscountedResourceGrant:
        SafeSetText(QuantityLabel, "");
        ShowTimer(grant);
        SafeSetActive(DiscountContainer, true);
        SafeSetText(DiscountLabel, game::General, "percentage_off", {{"num", std::to_string(grant.grant_amount())}});
        break;
    case game::ExtendAdFreeGrant: {
        showAmount("hour_amount", grant.grant_amount() / 60);
        game::AssetRef icon;
        icon.set_path("UI/Icons/Resource/AdFreeIcon");
        if (IconContainer) SetIcon(IconContainer, icon);
        return true;
    }
    default: return false;
    }
    if (IconContainer) SetIcon(IconContainer, grant.grant_subject_id());
    return true;
}

void RewardLineItem::ShowTimer(const game::Grant& grant) {
    SafeSetText(TimerLabel, RewardTimeText(grant.expiring_seconds()));
    SafeSetActive(TimerContainer, true);
}

/// Shows the largest grant of the loot table, as an example.
void RewardLineItem::RenderLootTable(int lootTableEtid) {
    const game::Grant* best = nullptr;
    if (const auto* table = ET::Find<game::LootTableComponent>(lootTableEtid))
        for (const auto& roll : table->rolls())
            if (roll.roll_count() != 0)
                for (const auto& outcome : roll.outcomes())
                    for (const game::Grant& grant : outcome.grants())
                        if (!best || grant.grant_amount() > best->grant_amount()) best = &grant;
    if (best)
        Render(*best);
    else
        Hide();
}

} // namespace client
