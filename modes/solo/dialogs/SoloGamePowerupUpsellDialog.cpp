#include "modes/solo/dialogs/SoloGamePowerupUpsellDialog.h"

#include "app/GameState.h"
#include "app/HapticsManager.h"
#include "app/TimeManager.h"
#include "modes/solo/board/SoloPowerups.h"
#include "platform/core/Log.h"
#include "platform/motion/Move.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "state/ResourceConversion.h"
#include "state/Resources.h"
#include "ui/Icons.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Seconds;

namespace {

const platform::Log upsellLog("client.SoloGamePowerupUpsellView");

} // namespace

void SoloGamePowerupUpsellView::Describe(platform::Description& d) {
    d.Bind<&SoloGamePowerupUpsellView::Name, &SoloGamePowerupUpsellView::Icon,
           &SoloGamePowerupUpsellView::DiscountPrice, &SoloGamePowerupUpsellView::BadgeAmount,
           &SoloGamePowerupUpsellView::BadgeContainer, &SoloGamePowerupUpsellView::CostSwitch,
           &SoloGamePowerupUpsellView::ToggleSwitch, &SoloGamePowerupUpsellView::OnPowerupViewClicked>();
    d.Optional<&SoloGamePowerupUpsellView::FullPrice, &SoloGamePowerupUpsellView::ExpirationContainer,
               &SoloGamePowerupUpsellView::ExpiringText>();
}

void SoloGamePowerupUpsellView::Init(SoloGamePowerupUpsellResult offer, std::function<int()> newGetTotalCost) {
    config = offer;
    getTotalCost = std::move(newGetTotalCost);
    isToggled = !config.IsW2E && config.WasUsed && CanAfford();
    if (!ET::Find<game::SoloPowerupComponent>(config.PowerupEtid))
        return upsellLog.Error("powerup upsell view init with bad etid {}", config.PowerupEtid);
    SafeAddChildSprite(Icon, ET::Find<game::AssetComponent>(config.PowerupEtid)->icon());
    Render();
}

int SoloGamePowerupUpsellView::CoinCost() const {
    const auto price = isToggled && !config.IsW2E ? SoloPowerupPrice(config.PowerupEtid) : std::nullopt;
    return price && price->Etid == KnownETs::Coins ? price->Amount : 0;
}

bool SoloGamePowerupUpsellView::CanAfford() const {
    auto price = SoloPowerupPrice(config.PowerupEtid);
    if (price && price->Etid == KnownETs::Coins) price->Amount += getTotalCost() - CoinCost();
    return price && CanPay(*price);
}

void SoloGamePowerupUpsellView::Render() {
    const int etid = config.PowerupEtid;
    const auto now = GameTime::Now();
    SafeSetText(Name, Loc::GetFriendlyName(*ET::Get(etid)));
    const int owned = game::GetResourceValue(*GameState::Player, etid, now);
    CostSwitch->SetState(config.IsW2E ? "w2e" : owned > 0 ? "owns" : "cost");
    SafeSetActive(BadgeContainer, owned > 0);
    SafeSetText(BadgeAmount, std::to_string(owned));
    if (const auto offer = game::GetResourceOffer(*GameState::Player, etid, 1, now, KnownETs::Coins)) {
        SafeSetText(DiscountPrice, std::to_string(offer->CurrencyToPayAmount));
        SafeSetText(FullPrice, std::to_string(offer->CurrencyToPayAmount + offer->DiscountSaved));
        SafeSetActive(FullPrice, offer->DiscountPercentage > 0);
    }
    ToggleSwitch->SetState(isToggled ? "on" : "off");
    RenderExpiration();
}

void SoloGamePowerupUpsellView::RenderExpiration() {
    const auto expiring = game::GetExpiringResourceValue(*GameState::Player, config.PowerupEtid, GameTime::Now());
    SafeSetActive(ExpirationContainer, expiring.count > 0);
    if (!ExpiringText || expiring.count == 0) return;
    ExpiringText->Show({.End = expiring.first, .Format = &TimeLeftLabel::TwoParts, .OnEnd = [this] {
                            // Deselects the power-up if the player has none left and cannot buy one.
                            if (!CanAfford()) isToggled = false;
                            Render();
                        }});
}

void SoloGamePowerupUpsellView::OnPowerupViewClicked() {
    if (!config.IsW2E && !isToggled && !CanAfford()) {
        WrapErrors(game::FeatureHooks::OpenSoloShop(game::ShoppingContext::Coins));
        return;
    }
    isToggled = !isToggled;
    PlayExpression(HapticsExpression::ImpactLight);
    Render();
}

platform::Task<SoloUpsellAnswer> SoloGamePowerupUpsellDialog::Display(std::vector<SoloGamePowerupUpsellResult> offers,
                                                                      std::string puzzleName) {
    auto parameters = std::make_shared<Parameters>();
    parameters->AssetName = "UI/Solo/SoloGamePowerupUpsellDialog";
    parameters->Offers = std::move(offers);
    parameters->PuzzleName = std::move(puzzleName);
    return ShowForAnswer(std::move(parameters));
}

void SoloGamePowerupUpsellDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&SoloGamePowerupUpsellDialog::PuzzleNameLabel, &SoloGamePowerupUpsellDialog::PowerupUpsellViews,
           &SoloGamePowerupUpsellDialog::PlayButtonGroup, &SoloGamePowerupUpsellDialog::OnPlayClicked,
           &SoloGamePowerupUpsellDialog::OnBackClicked>();
}

void SoloGamePowerupUpsellDialog::Show() {
    const auto& parameters = ParametersAs<Parameters>();
    SafeSetText(PuzzleNameLabel, parameters.PuzzleName);
    const auto getTotalCost = [this] {
        int coins = 0;
        for (const auto& view : PowerupUpsellViews) coins += view->CoinCost();
        return coins;
    };
    for (size_t i = 0; i < PowerupUpsellViews.size(); ++i) {
        SafeSetActive(PowerupUpsellViews[i], i < parameters.Offers.size());
        if (i < parameters.Offers.size()) PowerupUpsellViews[i]->Init(parameters.Offers[i], getTotalCost);
    }
    PlayButtonGroup->opacity = 0;
    platform::FadeTo(*PlayButtonGroup, 1,
                     {.length = Seconds(.75), .ease = platform::Ease::InSine, .delay = Seconds(2), .onRealTime = true});
}

void SoloGamePowerupUpsellDialog::OnPlayClicked() {
    answer.IsPlaying = true;
    for (const auto& view : PowerupUpsellViews)
        if (view->node->IsActive() && view->IsToggled()) answer.Chosen.push_back(view->Config());
    Close();
}

} // namespace client
