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
                     .HeaderText1 = ForPlayer("Hundreds of puzzles", "Сотни головоломок"),
                     .HeaderText2 = ForPlayer("From the makers of Quibblets", "От создателей Quibblets"),
                     .RewardPrefix = ForPlayer("Get", "Получите"),
                     .RewardSuffix = ForPlayer("now!", "сейчас!"),
                     .ButtonText = ForPlayer("Download", "Скачать")};
    *promotion.Grants.Add() = game::MakeGrant(game::ResourceGrant, KnownETs::Coins, 50);
    return XPromoDialog::Display(std::move(promotion));
}

const Samples promotionSamples("promotions", {{"AnotherGame", &ShowPromotion},
                                              {"DiceGame", &VaravXpromoDialog::Display},
                                              {"Notifications", &PushNotificationPromptDialog::Display}});

} // namespace
} // namespace client
