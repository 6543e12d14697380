#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "platform/core/TestFolders.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "rewarded/freecash/FreecashSignUpDialog.h"
#include "rewarded/offers/RewardedCelebrations.h"
#include "rewarded/offers/RewardedOffersPage.h"
#include "rewarded/play/RewardedPlayManager.h"
#include "ui/Sample.h"
#include "ui/SampleTexts.h"
#include "ui/UIManager.h"

namespace client {
namespace {

/// Loads a sample account with a balance of `pennies` cents. The first offer is complete, and the others have just
/// become visible.
RewardedPlayManager& LoadSampleAccount(int pennies, int progressiveVariant = 0) {
    const auto file = platform::SourceFolder() / "data/rewarded.json";
    const auto text = platform::ReadFile(file);
    json::object response = text ? *ParseJsonObject(*text) : json::object();
    json::object shownOffers;
    for (int offer = 2; offer < 20; ++offer)
        shownOffers[std::to_string(offer)] = json::object{{"OfferedOn", game::ToTimestamp(GameTime::Now()).seconds()}};
    response["Me"] = {
        {"USDPennies", {{{"GrantAmount", pennies}, {"GrantSource", "offer"}}}},
        {"Variants", {{RewardedExperiments::ProgressiveLtv, progressiveVariant}}},
        {"ProgressionState", {{"1", {{"CompletedOffers", {{"1", json::object()}}}, {"ExtendedOffers", shownOffers}}}}}};
    const auto manager = std::make_shared<RewardedPlayManager>();
    manager->ApplyResponse(response, true);
    ServiceLocator::RewardedPlay = manager;
    return *manager;
}

/// Shows the notification about a progress bar of rewarded play. Opens its layout directly, since the dialog would play
/// an animation and close.
void OpenBarNotice() {
    platform::Node& notice =
        *ServiceLocator::UI->AddRawToDialogCanvas("UI/Dialogs/Rewarded/RewardedProgressiveLtvNotificationDialog");
    notice.Find("notifContainer")->SetAnchoredPosition({0, -260});
    notice.Find("progressFill")->Get<platform::Image>()->fillAmount = .5f;
    notice.Find("finalRewardText")->Get<platform::Text>()->SetText(FormatPennies(100));
}

const Samples rewardedSamples(
    "rewarded",
    {
        {"FreecashSignUpDialog", [] { return FreecashSignUpDialog::Display("sample"); }},
        {"RewardedAppCashoutDialog",
         [] {
             LoadSampleAccount(1250);
             return RewardedAppCashoutDialog::Display(
                 {.Name = InPlayerLanguage("Books", "Книги"), .MinPennies = 500, .ProductId = "books"});
         }},
        {"RewardedAppCashoutSuccessDialog", [] { return RewardedAppCashoutSuccessDialog::Display(1250, true); }},
        {"RewardedAppOfferCelebrateDialog",
         [] { return RewardedAppOfferCelebrateDialog::Display(LoadSampleAccount(50).VisibleOffers().at(0)); }},
        {"RewardedAppTabDialog",
         [] {
             LoadSampleAccount(1250);
             return RewardedAppTabDialog::Display();
         }},
        {"RewardedAppTabDialog-bar",
         [] {
             LoadSampleAccount(120, 1);
             return RewardedAppTabDialog::Display();
         },
         [](game::LivePlayer& player) { player.record.set_rewarded_progressive_ltv_bar_segment_index(6); }},
        {"RewardedAppTutorialDialog",
         [] {
             LoadSampleAccount(1);
             return RewardedAppTutorialDialog::Display();
         }},
        {"RewardedProgressiveLtvNotificationDialog", &OpenBarNotice},
        {"RewardedProgressiveLtvRewardDialog",
         [] {
             LoadSampleAccount(400);
             return RewardedProgressiveLtvRewardDialog::Display(150, 200);
         }},
    });

} // namespace
} // namespace client
