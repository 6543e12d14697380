#include "match/powerups/PowerUpSlot.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "app/util/TimeFormat.h"
#include "content/KnownETs.h"
#include "match/powerups/PowerUps.h"
#include "platform/scene/Arrangers.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/PlayerNames.h"
#include "state/PlayerStats.h"
#include "state/ResourceConversion.h"
#include "state/Resources.h"
#include "ui/HighlightableElements.h"
#include "ui/Icons.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

bool IsQuantityShown(const game::Player& player, const std::string& flag) {
    if (game::CheckFlag(player, game::Flag_PowerupBarQuantityVisible)) return true;
    const bool isNewcomer = game::CountStartedMatches(player) <= game::Newcomer::MatchesWithoutAdsOrPowerUps;
    return !isNewcomer || flag.empty() || game::CheckFlag(player, flag + "_qty_visible");
}

/// Whether this power-up is offered for a rewarded video instead of a price. This requires an experiment and an
/// available video with a high CPM.
bool IsVideoOffered(const PowerUpOwner& owner, int etid) {
    if (etid == game::KnownETs::PowerUpSuperSwap) return false; // a super swap always has to be paid
    const auto match = owner.CurrentMatch();
    return GetExperimentVariant(ExperimentNames::PowerupHighcpmRv) >= 1 &&
           game::FeatureHooks::IsHighCpmVideoAvailable() &&
           ((match && match->FTUEMatchCount < 0) || GetExperimentVariant(ExperimentNames::CuratedFtueAdditions01) > 1);
}

} // namespace

PowerUpFace GetPowerUpFace(const PowerUpOwner& owner, int etid) {
    const auto& player = *GameState::Player;
    const auto now = GameTime::Now();
    const std::string& flag = GetPowerUp(etid).Flag;
    const int held = game::GetResourceValue(player, etid, now);
    const auto expiring = game::GetExpiringResourceValue(player, etid, now);

    PowerUpFace face;
    face.IsUsable = owner.CanUsePowerUp(etid) && !(!flag.empty() && game::CheckFlag(player, flag + "_disabled"));
    face.IsQuantityShown = held > 0 && IsQuantityShown(player, flag);
    face.Quantity = expiring.count > 0 ? expiring.count : held;
    if (owner.IsPowerUpActive(etid)) {
        face.Shows = PowerUpFace::Active;
        return face;
    }
    if (expiring.count > 0) {
        face.Shows = PowerUpFace::TimeLimited;
        face.ChangesAt = expiring.first;
        face.EndsAt = expiring.last;
        return face;
    }
    if (held > 0) return face;
    if (IsVideoOffered(owner, etid)) {
        face.Shows = PowerUpFace::Video;
        return face;
    }
    const auto offer = game::GetResourceOffer(player, etid, 1, now, game::KnownETs::Coins);
    if (!offer) return face;
    face.Price = owner.PowerUpPrice(etid, offer->CurrencyToPayAmount);
    face.Percentage = offer->DiscountPercentage;
    if (face.Percentage > 0) {
        face.Shows = PowerUpFace::Discount;
        face.FullPrice = owner.PowerUpPrice(etid, offer->CurrencyToPayAmount + offer->DiscountSaved);
        if (const auto discounts = game::GetResourceDiscounts(player, etid, now); !discounts.empty()) {
            face.ChangesAt = game::ToTime(discounts.front().expires_at());
            face.EndsAt = game::ToTime(discounts.back().expires_at());
        }
    } else if (AreCoinPricesShown()) {
        const bool isReduced = offer->Candidates.size() > 1;
        face.Shows = isReduced ? PowerUpFace::Discount : PowerUpFace::Coins;
        if (isReduced) face.FullPrice = owner.PowerUpPrice(etid, offer->Candidates.back().DerivedPrice);
    }
    return face;
}

void PowerUpSlot::Describe(platform::Description& d) {
    using Slot = PowerUpSlot;
    d.Bind<&Slot::button, &Slot::icon, &Slot::disabledState, &Slot::priceSpace, &Slot::timeLimitedState,
           &Slot::coinState, &Slot::discountState, &Slot::rvState, &Slot::activeState, &Slot::OnClicked>();
    d.Bind<&Slot::nameText, &Slot::wrappedNameText, &Slot::badgeContainer, &Slot::badgeAmtTexts, &Slot::timerText,
           &Slot::pictureRow, &Slot::coinCostText, &Slot::discountBadge, &Slot::discountText,
           &Slot::discountOrigCostText, &Slot::discountCostText, &Slot::compactQuantityText>();
}

void PowerUpSlot::Show(int shownEtid, const PowerUpFace& shown, bool isCompact) {
    if (etid != shownEtid) {
        SetIcon(icon, shownEtid);
        node->SetName(GetPowerUp(shownEtid).Name);
        button->EventButtonID = GetPowerUp(shownEtid).Name;
        if (auto* highlight = node->Get<UXHighlightableElement>()) highlight->HighlightKey = button->EventButtonID;
    }
    etid = shownEtid;
    face = shown;
    disabledState->SetActive(!face.IsUsable);
    const std::pair<PowerUpFace::Look, const platform::Ref<platform::Node>&> looks[] = {
        {PowerUpFace::Coins, coinState},
        {PowerUpFace::Discount, discountState},
        {PowerUpFace::Video, rvState},
        {PowerUpFace::Active, activeState}};
    for (const auto& [look, state] : looks) state->SetActive(face.Shows == look);
    timeLimitedState->SetActive(face.EndsAt != platform::EarliestTime);
    nameText->SetText(isCompact ? Loc::alize("powerup_short_" + GetPowerUp(etid).Event)
                                : Loc::alize(game::Resources, ET::GetName(etid)));
    wrappedNameText->SetText(nameText->GetText());
    const bool isCounted = face.IsQuantityShown && face.Shows != PowerUpFace::Active;
    badgeContainer->SetActive(isCounted && !isCompact);
    compactQuantityText->node->SetActive(isCounted && isCompact);
    if (isCompact) { // long names and times get a larger share of the narrow row
        const float length = platform::TextLayout::Make(nameText->GetText(), nameText->GetStyle(), {})->Size().x;
        const float minShare = face.EndsAt == platform::EarliestTime ? 1 : 1.25f;
        node->GetOrAdd<platform::LayoutItem>().share.x = std::max(minShare, (length + 24) / 140);
    }
    discountBadge->SetActive(face.Shows == PowerUpFace::Discount && face.Percentage > 0);
    icon->SetActive(!isCompact || !HasPriceOrQuantity()); // a compact slot shows the price or quantity instead
    pictureRow->SetActive(icon->IsActive() || discountBadge->IsActive());
    SafeSetText(badgeAmtTexts, FormatNumber(face.Quantity));
    compactQuantityText->SetText(FormatNumber(face.Quantity));
    coinCostText->SetText(FormatNumber(face.Price));
    discountCostText->SetText(FormatNumber(face.Price));
    discountOrigCostText->SetText(FormatNumber(face.FullPrice));
    discountText->SetText(fmt::format("{}%", face.Percentage));
    ShowTimeLeft(GameTime::Now());
}

void PowerUpSlot::SetInColumn(bool isInColumn) {
    nameText->node->SetActive(!isInColumn);
    wrappedNameText->node->SetActive(isInColumn);
}

void PowerUpSlot::ShowTimeLeft(platform::Time now) {
    if (face.EndsAt != platform::EarliestTime) timerText->SetText(FormatTimeLeft(face.EndsAt - now, 2));
}

} // namespace client
