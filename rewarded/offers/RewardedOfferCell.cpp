#include "rewarded/offers/RewardedOfferCell.h"

#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/TimeFormat.h"
#include "rewarded/play/RewardedPlayManager.h"
#include "ui/Loc.h"
#include "ui/SafeSetExtensions.h"

namespace client {

std::string LocaliseOfferName(const std::string& name) {
    return Loc::HasKey(game::General, name) ? Loc::alize(name) : name;
}

void RewardedOfferCell::Describe(platform::Description& d) {
    using Cell = RewardedOfferCell;
    ListCellItem::Describe(d);
    d.Bind<&Cell::OfferTitle, &Cell::OfferTimerText, &Cell::OfferValueUsd, &Cell::OfferStatus>();
    d.Optional<&Cell::LeftLine>();
}

void RewardedOfferCell::OnNewDataReceived() {
    const auto& data = DataAs<RewardedOfferData>();
    Show(data.Offer, data.IsLastInList);
}

void RewardedOfferCell::Show(const RewardedOffer& offer, bool isLast) {
    const auto& manager = *ServiceLocator::RewardedPlay;
    const RewardedUser* me = manager.Me();
    SafeSetActive(LeftLine, !isLast);
    SafeSetText(OfferTitle, LocaliseOfferName(offer.Description));
    SafeSetText(OfferValueUsd, FormatPennies(manager.PenniesFor(offer)));
    SafeSetText(OfferTimerText, "");
    const bool isKnown = me && me->ProgressionByApp.contains(offer.AppId);
    if (!isKnown) return OfferStatus->SetState("incomplete");
    if (me->HasCompleted(offer.AppId, offer.Id)) return OfferStatus->SetState("complete");
    const platform::Time now = GameTime::Now();
    const auto end = me->FirstSeenOn(offer.AppId, offer.Id).value_or(now) + std::chrono::seconds(offer.DurationSeconds);
    OfferStatus->SetState(end - now < std::chrono::seconds(1) ? "expired" : "incomplete");
    if (end > now)
        SafeSetText(OfferTimerText, game::General, "rewarded_offer_time", {{"time", FormatTime(end - now, 1)}});
}

} // namespace client
