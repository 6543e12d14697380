#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "lobby/motd/MOTDDialog.h"
#include "lobby/motd/MOTDManager.h"
#include "state/Grants.h"
#include "ui/Sample.h"
#include "ui/SampleTexts.h"

namespace client {
namespace {

/// Returns a function that opens the dialog for messages of the day, with two messages in this layout.
auto Open(MOTDTemplateType layout, MOTDActionType action = MOTDActionType::None) {
    return [=] {
        MOTD motd;
        motd.Id = 1;
        motd.LiveDate = GameTime::Now() - std::chrono::hours(3);
        motd.ExpiresDate = GameTime::Now() + std::chrono::hours(50);
        motd.AlwaysLive = true;
        motd.Template = layout;
        motd.ActionType = action;
        motd.Header = InPlayerLanguage("The garden is open", "Сад открыт");
        motd.Body = InPlayerLanguage(
            "Twelve new flowers wait<br>Solve one board a day and plant one of them. Whoever has all twelve "
            "may name the garden.<br>Open until Sunday",
            "Двенадцать новых цветов<br>Решайте по кроссворду в день и сажайте цветы. Кто посадит все, даст "
            "саду имя.<br>Открыто до воскресенья");
        if (layout != MOTDTemplateType::ImageWithTexts && layout != MOTDTemplateType::ImageWithTimer)
            motd.Body =
                InPlayerLanguage("Twelve new flowers wait. Solve one board a day and plant one of them.",
                                 "Вас ждут двенадцать новых цветов. Решайте по кроссворду в день и сажайте по одному.");
        motd.ImageUrl = "Art/Avatars/Panda";
        motd.ActionText = InPlayerLanguage("To the garden", "В сад");
        motd.RewardsLabel = InPlayerLanguage("For the first visit", "За первый визит");
        if (layout == MOTDTemplateType::RewardedBody || layout == MOTDTemplateType::ImageRewardedBody)
            motd.Grants = {game::MakeGrant(game::ResourceGrant, game::KnownETs::Coins, 1250)};
        ServiceLocator::MOTDs = std::make_shared<MOTDManager>();
        ServiceLocator::MOTDs->AddMOTD(motd);
        motd.Id = 2;
        motd.LiveDate -= std::chrono::hours(1);
        ServiceLocator::MOTDs->AddMOTD(motd);
        return MOTDDialog::Display();
    };
}

using enum MOTDTemplateType;
const Samples motdSamples("lobby/motd", {
                                            {"MOTD-body", Open(Body)},
                                            {"MOTD-rewarded", Open(RewardedBody, MOTDActionType::Claim)},
                                            {"MOTD-image", Open(Image, MOTDActionType::Store)},
                                            {"MOTD-image-rewarded", Open(ImageRewardedBody, MOTDActionType::Claim)},
                                            {"MOTD-image-texts", Open(ImageWithTexts, MOTDActionType::Store)},
                                            {"MOTD-image-timer", Open(ImageWithTimer, MOTDActionType::Store)},
                                        });

} // namespace
} // namespace client
