#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "match/powerups/HelpOfferDialog.h"
#include "match/powerups/LetterPickerDialog.h"
#include "match/powerups/MatchPowerUpBar.h"
#include "match/powerups/MultiplierWheel.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/Resources.h"
#include "ui/Loc.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using namespace game::KnownETs;

/// A puzzle without any function, used to show the power-up bar.
struct SamplePuzzle : PowerUpOwner {
    std::vector<int> powerUps;
    SamplePuzzle(std::vector<int> powerUps) : powerUps(std::move(powerUps)) {}

    std::vector<int> PowerUps() const override { return powerUps; }
    bool AcceptsInput() const override { return false; }
    void UsePowerUp(int, bool) override {}
    bool CanUsePowerUp(int etid) const override { return etid != WordlyPowerupRemove; }
    bool IsPowerUpActive(int etid) const override { return etid == SoloPowerupRevealWrong; }
};

void ShowBar(std::vector<int> powerUps) {
    static std::vector<std::unique_ptr<SamplePuzzle>> puzzles;
    puzzles.push_back(std::make_unique<SamplePuzzle>(std::move(powerUps)));
    auto& node = *ServiceLocator::UI->AddHUDElement("UI/Match/PowerUpBar");
    node.SetAnchors({.5f, .5f}, {.5f, .5f});
    node.SetSize({1162, 190});
    node.Get<MatchPowerUpBar>()->Init(*puzzles.back());
}

/// Grants several copies of one power-up, a different power-up for a limited time, and a discount on a third one.
void GrantSamplePowerUps(game::LivePlayer& player) {
    const auto now = GameTime::Now();
    const game::GrantContext context(game::GrantContextType::Admin);
    game::SetCounter(player, "MatchesStarted", 5);
    game::SetResourceValue(player, PowerUpHint, 3, now, context);
    for (const int etid : {PowerUpSwap, PowerUpTimeExtend, SoloPowerupRevealLetters5, WordlyPowerupShow})
        game::SetResourceValue(player, etid, 0, now, context);
    game::GrantExpiringResource(player, PowerUpSwap, 12, now, 17 * 3600 + 59 * 60, context);
    game::GrantResourceDiscount(player, PowerUpTimeExtend, 40, now, 3600, context);
}

const Samples powerUpSamples(
    "match",
    {
        {"HelpOfferDialog",
         [] {
             return HelpOfferDialog::Display(
                 {.Header = Loc::alize(game::General, "turn_extend_title"),
                  .Body = Loc::alize(game::General, "turn_extend_body",
                                     {{"time", Loc::alize("time_extend", {{"seconds", "60"}})}}),
                  .DeclineText = Loc::alize("turn_offer_otherwise"),
                  .PowerUpEtid = PowerUpTimeExtend,
                  .Source = "sample"});
         },
         [](game::LivePlayer& player) {
             game::SetResourceValue(player, PowerUpTimeExtend, 3, GameTime::Now(),
                                    game::GrantContext(game::GrantContextType::Admin));
         }},
        {"HelpOfferDialog-coins",
         [] {
             return HelpOfferDialog::Display(
                 {.Header = Loc::alize(game::General, "second_chance_title"),
                  .Body = Loc::alize(game::General, "second_chance_body", {{"seconds", "30"}}),
                  .Picture = "Art/Match/SecondChance",
                  .AcceptText = Loc::alize(game::General, "second_chance_go"),
                  .DeclineText = Loc::alize("turn_offer_otherwise"),
                  .Source = "sample",
                  .Coins = OfferForCoins([] { return std::optional(ResourcePrice{5}); }, "sample")});
         }},
        {"HelpOfferDialog-reduced",
         [] {
             OverrideHookInSample(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
             const auto name = Loc::alize(game::General, "powerup_name_time_extend");
             return HelpOfferDialog::Display(
                 {.Header = name,
                  .Body = Loc::alize(game::General, "oor_powerup_body", {{"powerupName", name}}),
                  .Description = Loc::alize(game::General, "powerup_desc_time_extend"),
                  .Source = "sample",
                  .Coins = OfferResource(PowerUpTimeExtend, 1, "sample"),
                  .SoldEtid = PowerUpTimeExtend,
                  .Video = game::RewardedVideoOffer()});
         },
         &GrantSamplePowerUps},
        {"LetterPickerDialog", [] { return LetterPickerDialog::Display({.Letters = {"e", "m", "g", "r", "i"}}); }},
        {"LetterPickerDialog-one",
         [] {
             return LetterPickerDialog::Display({.Letters = {"e", "m", "g", "r", "i"},
                                                 .IsSingle = true,
                                                 .Payment = OfferResource(PowerUpSuperSwap, 1, "sample")});
         }},
        {"MultiplierWheelDialog",
         [] {
             return MultiplierWheelDialog::Display(
                 {.Header = Loc::alize(game::General, "points_wheel_title", {{"points", "24"}}),
                  .Values = {FormatFactor(1.2), FormatFactor(1.5), FormatFactor(2), FormatFactor(1.5),
                             FormatFactor(1.2)},
                  .ResultTextFor =
                      [](int) { return Loc::alize(game::General, "points_wheel_result", {{"points", "12"}}); },
                  .Source = "sample"});
         }},
        {"SuperSwapPickLetterDialog",
         [] { return SuperSwapPickLetterDialog::Display("g", {"a", "e", "s", "t"}, true); }},
        {"PowerUpBar", [] { ShowBar({PowerUpTimeExtend, PowerUpHint, PowerUpSwap}); }, &GrantSamplePowerUps},
        {"PowerUpBar-solo",
         [] {
             OverrideHookInSample(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
             ShowBar({SoloPowerupRevealWrong, SoloPowerupRevealHint, SoloPowerupRevealLetters5});
         },
         &GrantSamplePowerUps},
        {"PowerUpBar-word", [] { ShowBar({WordlyPowerupHighlight, WordlyPowerupRemove, WordlyPowerupShow}); },
         &GrantSamplePowerUps},
    });

} // namespace
} // namespace client
