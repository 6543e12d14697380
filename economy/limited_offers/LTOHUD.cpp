#include "economy/limited_offers/LTOHUD.h"

#include "app/GameState.h"
#include "economy/limited_offers/LimitedOffers.h"
#include "economy/offers/OfferDialog.h"
#include "platform/scene/Assets.h"
#include "state/ET.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void LTOHUDButton::Describe(platform::Description& d) {
    d.Bind<&LTOHUDButton::timeRemainingLabel, &LTOHUDButton::OnClick>();
    d.Optional<&LTOHUDButton::discountLabel, &LTOHUDButton::presentation>();
}

void LTOHUDButton::Init(int ltoEtid) {
    etid = ltoEtid;
    const auto& offer = *ET::Find<game::LimitedTimeOfferComponent>(etid);
    SafeSetText(discountLabel, game::IAPLocalizationSheet, offer.discount_key());
    if (presentation) presentation->SetPresentation(offer.presentation());
    timeRemainingLabel->Show({.End = game::ToTime(GameState::Player->record.lto_state().at(etid).expires_on()),
                              .Format = [](platform::TimeSpan left) {
                                  return left.count() > 0 ? FormatTimeLeft(left, 2)
                                                          : Loc::alize(game::IAPLocalizationSheet, "lto_expired");
                              }});
}

void LTOHUDButton::OnClick() { WrapErrors(OfferDialog::DisplayLto(etid)); }

void LTOHUD::Describe(platform::Description& d) { d.Optional<&LTOHUD::MaxOffers>(); }

void LTOHUD::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, &LTOHUD::Render);
    Render();
}

void LTOHUD::Render() {
    if (!GameState::Player) return;
    auto running = game::GetActiveLtos(*GameState::Player);
    if (std::ssize(running) > MaxOffers) running.resize(std::size_t(MaxOffers));
    const auto isRunning = [&](int etid) {
        return std::ranges::any_of(running, [&](const auto* offer) { return offer->entity_template_id() == etid; });
    };
    std::erase_if(CurrentLTOButtons, [&](const auto& button) {
        if (isRunning(button.first)) return false;
        Destroy(button.second);
        return true;
    });
    for (const auto* offer : running) {
        const auto [entry, isNew] = CurrentLTOButtons.try_emplace(offer->entity_template_id());
        if (isNew) {
            const std::string& layout = offer->components().lto().presentation().hud_path();
            entry->second = platform::Assets::Get().Create(layout.empty() ? "UI/LTO/LTOHUDButton" : layout, node.Get());
            if (auto* button = entry->second ? entry->second->Get<LTOHUDButton>() : nullptr) button->Init(entry->first);
        }
        if (entry->second) entry->second->SetAsLastSibling(); // keeps the buttons in the order of the offers
    }
}

} // namespace client
