#include "ads/offers/AdOfferDialog.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "economy/limited_offers/LimitedOffers.h"
#include "economy/limited_offers/LTOBundleDialog.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/IapManager.h"
#include "economy/store/StorePurchaseFlow.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/motion/Move.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "state/Grants.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::DetachedTask;
using platform::Task;

namespace {

struct Params : AnswerDialogParams<std::string> {
    AdOffer Offer;
};

DetachedTask<bool> WatchVideoForRewards(std::string source, std::vector<game::Grant> rewards,
                                        game::GrantContextType reason) {
    const game::Grant& firstReward = rewards.at(0);
    game::RewardedVideoOffer offer{source, source, ET::GetName(firstReward.grant_subject_id()),
                                   firstReward.grant_amount()};
    offer.Reward = {game::CreateRewardGrantsCommand(rewards, reason)};
    if (!co_await game::FeatureHooks::WatchRewardedVideo(std::move(offer))) co_return false;
    co_await ChestOpenedDialog::DisplayAsOverlay(std::move(rewards), true);
    co_return true;
}

DetachedTask<bool> PurchaseAndCelebrate(int productEtid, std::string source) {
    if (const int alternativesOfferId = LTOBundleDialog::FindOfferWithAlternatives(productEtid))
        co_return co_await LTOBundleDialog::Display(alternativesOfferId);
    const PurchaseResult purchase = co_await PurchaseProduct(productEtid, std::move(source));
    if (!purchase) co_return false;
    co_await IAPCelebrationDialog::Display(purchase.Grants, true);
    co_return true;
}

} // namespace

// --- Choices

game::Grant CreateCoinGrant(int amount) { return game::MakeGrant(game::ResourceGrant, KnownETs::Coins, amount); }

AdChoice CreateVideoChoice(std::string source, std::vector<game::Grant> rewards, game::GrantContextType reason) {
    AdChoice choice{.Name = "rv", .Caption = Loc::alize(game::General, "ad_offer_watch"), .Choose = {}};
    choice.Rewards = rewards;
    choice.Choose = [=]() -> Task<bool> { return WatchVideoForRewards(source, rewards, reason); };
    return choice;
}

AdChoice CreateProductChoice(int productEtid, std::string source) {
    productEtid = game::FindBestDeal(*GameState::Player, productEtid, GameTime::Now());
    AdChoice choice{.Name = "iap",
                    .Caption = ServiceLocator::IapManager->PriceText(productEtid),
                    .Choose = {},
                    .ProductEtid = productEtid};
    if (const auto* product = ET::Find<game::IAPComponent>(productEtid))
        choice.Rewards = game::GetRequirementPassingGrants(*GameState::Player, product->grants(), GameTime::Now());
    choice.Choose = [=]() -> Task<bool> { return PurchaseAndCelebrate(productEtid, source); };
    return choice;
}

AdChoice CreateClosingChoice(std::string name, const char* captionKey, AdChoice::ButtonStyle style) {
    return {.Name = std::move(name),
            .Caption = Loc::alize(game::General, captionKey),
            .Choose = []() -> Task<bool> { co_return true; },
            .Style = style};
}

void AdChoiceView::Describe(platform::Description& d) {
    d.Bind<&AdChoiceView::rewards, &AdChoiceView::mainButton, &AdChoiceView::secondaryButton, &AdChoiceView::mainText,
           &AdChoiceView::secondaryText, &AdChoiceView::OnClicked>();
    d.Optional<&AdChoiceView::plainButton, &AdChoiceView::plainText>();
}

void AdChoiceView::Show(AdOfferDialog& dialog, const AdChoice& choice, int choiceIndex) {
    owner = dialog;
    index = choiceIndex;
    node->SetName(choice.Name);
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(rewards, choice.Rewards);
    mainButton->SetActive(choice.Style == AdChoice::ButtonStyle::Main);
    secondaryButton->SetActive(choice.Style == AdChoice::ButtonStyle::Secondary);
    SafeSetActive(plainButton, choice.Style == AdChoice::ButtonStyle::Plain);
    for (const auto& text : {mainText, secondaryText, plainText}) SafeSetText(text, choice.Caption);
}

void AdChoiceView::OnClicked() { owner->Choose(index); }

// --- The dialog

void AdOfferDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&AdOfferDialog::title, &AdOfferDialog::body, &AdOfferDialog::picture, &AdOfferDialog::timeLeft,
           &AdOfferDialog::choices, &AdOfferDialog::closeButton>();
}

Task<std::string> AdOfferDialog::Display(AdOffer offer) {
    auto parameters = std::make_shared<Params>();
    parameters->AssetName = offer.Layout;
    parameters->IsSystemDialog = offer.IsSystemDialog;
    parameters->Offer = std::move(offer);
    return ShowForAnswer(std::move(parameters));
}

void AdOfferDialog::Show() {
    const AdOffer& offer = ParametersAs<Params>().Offer;
    title->SetText(offer.Title);
    body->SetText(offer.Body);
    SafeSetActive(body, !offer.Body.empty());
    SafeSetSprite(picture, offer.Picture);
    ShowCloseButton(offer.CloseButtonTiming);
    SafeSetActive(timeLeft, offer.End.has_value());
    if (offer.End)
        timeLeft->Show(
            {.End = *offer.End, .TextKey = offer.EndTextKey, .Format = &TimeLeftLabel::TwoParts, .OnEnd = [this] {
                 CloseAsEnded();
             }});
    for (int i = 0; i < std::ssize(choices); ++i) {
        choices[i]->node->SetActive(i < std::ssize(offer.Choices));
        if (i < std::ssize(offer.Choices)) choices[i]->Show(*this, offer.Choices[i], i);
    }
    OnLatePurchase(*this, [this, &offer](int productEtid) {
        const auto bought = std::ranges::find(offer.Choices, productEtid, &AdChoice::ProductEtid);
        if (bought != offer.Choices.end()) CloseWith(bought->Name);
    });
}

void AdOfferDialog::ShowCloseButton(AdOffer::CloseButton timing) {
    closeButton->node->SetActive(timing != AdOffer::CloseButton::Never);
    if (timing != AdOffer::CloseButton::Later) return;
    closeButton->opacity = 0;
    closeButton->interactable = false;
    platform::FadeTo(*closeButton, 1, {.length = std::chrono::milliseconds(500), .delay = std::chrono::seconds(2)});
    platform::CallAfter(std::chrono::seconds(2), [button = closeButton] {
        if (button) button->interactable = true;
    });
}

void AdOfferDialog::OnFrame() {
    const auto& isOver = ParametersAs<Params>().Offer.IsOver;
    if (isOver && isOver()) CloseAsEnded();
}

void AdOfferDialog::CloseAsEnded() {
    answer = EndedResult;
    Close();
}

void AdOfferDialog::Choose(int index) { WrapErrors(PerformChoice(ParametersAs<Params>().Offer.Choices.at(index))); }

DetachedTask<void> AdOfferDialog::PerformChoice(AdChoice choice) {
    bool wasSuccessful = false;
    {
        const ReentrancyGuard guard(isBusy);
        if (!guard) co_return;
        wasSuccessful = co_await choice.Choose();
    }
    if (!node) co_return;
    if (wasSuccessful)
        CloseWith(choice.Name);
    else if (!answer.empty())
        Close(); // the offer has ended in the meantime
}

void AdOfferDialog::Close() {
    if (!isBusy) AnswerDialog::Close();
}

} // namespace client
