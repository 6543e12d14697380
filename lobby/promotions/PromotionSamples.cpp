#include "content/KnownETs.h"
#include "lobby/notifications/PushNotificationPromptDialog.h"
#include "lobby/promotions/XPromoDialog.h"
#include "state/Grants.h"
#include "ui/Sample.h"
#include "ui/SampleTexts.h"

namespace client {
namespace {

platform::DetachedTask<bool> ShowPromotion() {
    XPromo promotion{.Id = 1,
                     .DialogAsset = "UI/Dialogs/XPromoDialog",
                     .SplashImage = "Art/Avatars/Panda",
                     .ActionUrl = "https://play.tarnwick.example/",
                     .TitleText = "Panda Words",
                     .HeaderText1 = InPlayerLanguage("Hundreds of puzzles", "Сотни головоломок"),
                     .HeaderText2 = InPlayerLanguage("From the makers of Quibblets", "От создателей Quibblets"),
                     .RewardPrefix = InPlayerLanguage("Get", "Получите"),
                     .RewardSuffix = InPlayerLanguage("now!", "сейчас!"),
                     .ButtonText = InPlayerLanguage("Download", "Скачать")};
    *promotion.Grants.Add() = game::MakeGrant(game::ResourceGrant, KnownETs::Coins, 50);
    return XPromoDialog::Display(std::move(promotion));
}

const Samples promotionSamples("promotions", {{"AnotherGame", &ShowPromotion},
                                              {"DiceGame", &VaravXpromoDialog::Display},
                                              {"Notifications", &PushNotificationPromptDialog::Display}});

} // namespace
} // namespace client
