#include "ui/widgets/ShopBundleSingleItem.h"

#include "platform/scene/Arrangers.h"
#include "state/ET.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

struct TimeUnit {
    const char* key;
    int seconds;
};
TimeUnit TimeUnitFor(int seconds) {
    if (seconds > 24 * 3600) return {"expires_in_days", 24 * 3600};
    if (seconds > 3600) return {"expires_in_hours", 3600};
    return {"expires_in_minutes", 60};
}

} // namespace

std::optional<GrantHint> GrantHint::Parse(std::string_view text) {
    const std::size_t colon = std::min(text.find(':'), text.size());
    GrantHint hint{.subject = std::string(text.substr(std::min(colon + 1, text.size())))};
    if (colon && !game::GrantType_Parse(std::string(text.substr(0, colon)), &hint.type)) return {};
    return hint;
}

bool GrantHint::Matches(const game::Grant& grant) const {
    if (type == game::UnknownGrant && subject.empty()) return false;
    return (type == game::UnknownGrant || type == grant.grant_type()) &&
           (subject.empty() || subject == grant.grant_subject() || subject == ET::GetName(grant.grant_subject_id()));
}

void ShopBundleSingleItem::Describe(platform::Description& d) {
    using Item = ShopBundleSingleItem;
    d.Bind<&Item::Quantity>();
    d.Optional<&Item::Image, &Item::Name, &Item::ExpireTimeContainer, &Item::ExpireTimeText, &Item::ExpireQuantity,
               &Item::ExpireTimeLocKey, &Item::ExpireTimeDivisor, &Item::stateSwitch, &Item::SpecialNoticeContainer,
               &Item::SpecialNoticeText, &Item::CrossedOutAmounts, &Item::grantHint>();
}

bool ShopBundleSingleItem::Load(const game::Grant& grant, const Options& options) {
    const std::string notice = options.notice ? options.notice(grant) : "";
    SafeSetText(SpecialNoticeText, notice);
    SafeSetActive(SpecialNoticeContainer, !notice.empty());
    SafeSetActive(ExpireTimeContainer, false);
    SafeSetState(stateSwitch, "normal");
    // A loot table has no icon and no text of its own, so it needs a row that was designed for it.
    if (grant.grant_type() == game::LootTableGrant) return grantHint.Matches(grant);
    if (grant.grant_type() == game::ExtendAdFreeGrant && !options.includeAdFree) return false;

    const auto look = LookOf(grant);
    if (!look) return false;
    SafeSetText(Quantity, look->Text);
    const std::string name = Name ? NameOf(grant) : "";
    SafeSetText(Name, name);
    SafeSetActive(Name, !name.empty());
    if (Image) look->ShowIcon(Image, options.preferHeroIcon);
    if (look->Seconds <= 0) return true;
    SafeSetState(stateSwitch, look->Discount ? "expiring_discount" : "expiring_resource");
    SafeSetActive(ExpireTimeContainer, true);
    SafeSetText(ExpireQuantity, look->Text);
    SafeSetText(ExpireTimeText, ExpiryText(grant));
    return true;
}

std::string ShopBundleSingleItem::ExpiryText(const game::Grant& grant) const {
    TimeUnit unit = TimeUnitFor(grant.expiring_seconds());
    if (!ExpireTimeLocKey.empty()) unit = {ExpireTimeLocKey.c_str(), std::max(ExpireTimeDivisor, 0)};
    if (!unit.seconds) unit.seconds = 60;
    return Loc::alize(game::General, unit.key, {{"time", std::to_string(grant.expiring_seconds() / unit.seconds)}});
}

void ShopBundleSingleItem::SetCrossedOutAmount(int amount) {
    SafeSetActive(CrossedOutAmounts, true);
    SafeSetText(CrossedOutAmounts, AmountText(amount));
}

void ShopBundleSingleItem::ReorderItemsAndGrants(std::vector<Row>& rows, std::vector<game::Grant>& grants) {
    std::size_t paired = 0;
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const auto match = std::find_if(grants.begin() + long(paired), grants.end(),
                                        [&](const auto& grant) { return rows[i]->grantHint.Matches(grant); });
        if (match == grants.end()) continue;
        std::rotate(grants.begin() + long(paired), match, match + 1);
        std::rotate(rows.begin() + long(paired), rows.begin() + long(i), rows.begin() + long(i) + 1);
        ++paired;
    }
}

void RewardCardGrid::Describe(platform::Description& d) { d.Bind<&RewardCardGrid::largeCardSize>(); }

void RewardCardGrid::ArrangeCards(int count) {
    constexpr int perLine = 4;
    auto& cards = *node->Get<platform::Grid>();
    cards.rows = std::max(1, (count + perLine - 1) / perLine);
    if (!originalSize) originalSize = cards.cellSize;
    const bool isFullLine = (count + cards.rows - 1) / cards.rows >= perLine;
    cards.cellSize = {isFullLine ? originalSize->x : largeCardSize.x,
                      count < perLine ? largeCardSize.y : originalSize->y};
    node->SetActive(count > 0);
}

void ShopBundleSingleItem::Populate(std::vector<Row> rows, std::vector<game::Grant> grants, const Options& options) {
    std::erase_if(rows, [](const Row& row) { return !row; });
    ReorderItemsAndGrants(rows, grants);
    SafeSetActive(rows, false);
    auto row = rows.begin();
    for (const game::Grant& grant : grants) {
        if (row == rows.end()) break;
        if (!(*row)->Load(grant, options)) continue;
        SafeSetActive(*row, true);
        ++row;
    }
    if (rows.empty()) return;
    if (auto* cards = rows.front()->node->Parent()->Get<RewardCardGrid>()) cards->ArrangeCards(int(row - rows.begin()));
}

} // namespace client
