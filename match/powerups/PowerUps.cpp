#include "match/powerups/PowerUps.h"

#include "app/ExperimentNames.h"
#include "platform/core/Log.h"
#include "state/Commands.h"
#include "state/experiments/ExperimentManager.h"
#include "state/PuzzleDates.h"
#include "state/ResourceConversion.h"
#include "state/Resources.h"
#include "state/Tuning.h"

namespace game {

static const platform::Log usedLog("game.SecondChanceUsedCommand");

PlayerCommand CreateDeductPowerupCommand(int etid, int quantity, std::string source) {
    DeductPowerupCommand payload;
    payload.set_entity_template_id(etid);
    payload.set_quantity(quantity);
    payload.set_source(std::move(source));
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const DeductPowerupCommand& command, CommandScope& scope) {
    const int etid = command.entity_template_id();
    if (!scope.player.Templates().GetEntityTemplateById(etid))
        return ErrorResult(fmt::format("Unknown entity template - {}", etid));
    if (!FindComponent<ResourceComponent>(scope.player, etid))
        return ErrorResult(fmt::format("Entity template didn't have a resource component attached to it {}", etid));
    if (command.quantity() < 0) return ErrorResult("Invalid quantity");
    if (GetResourceValue(scope.player, etid, scope.now) < command.quantity())
        return ErrorResult("Couldn't deduct powerup, insufficient held");

    GrantResource(scope.player, etid, -command.quantity(), scope.now,
                  scope.CreateContext(GrantContextType::DeductPowerup,
                                      {{client::StatsProp::additional_source, command.source()}}));
    return OkResult();
}

PlayerCommand CreateSecondChanceUsedCommand() { return Command(SecondChanceUsedCommand()); }

PlayerCommandResult ExecuteCommand(const SecondChanceUsedCommand&, CommandScope& scope) {
    using std::chrono::hours;
    usedLog.Info("Executing SecondChanceUsed command.");
    const auto& tuning = Tuning(scope.player).second_chance_tuning();
    auto& record = scope.player.record;
    auto& used = *record.mutable_second_chance_timestamps();
    *used.Add() = ToTimestamp(scope.now);
    used.erase(std::remove_if(used.begin(), used.end(),
                              [&](const auto& time) { return IsOver(ToTime(time) + hours(24), hours(24), scope.now); }),
               used.end());
    if (used.size() >= tuning.max_in_24_hours())
        *record.mutable_second_chance_available_at() = ToTimestamp(scope.now + hours(tuning.cooldown()));
    return OkResult();
}

void AddPowerUpCommands(CommandTable& commands) {
    commands.Add<DeductPowerupCommand>();
    commands.Add<SecondChanceUsedCommand>();
}

} // namespace game

namespace client {

namespace KnownETs = game::KnownETs;

const PowerUp& GetPowerUp(int etid) {
    static const PowerUp all[] = {
        {KnownETs::PowerUpTimeExtend, "PowerUpTimeExtend", "power_up_time_extend", "time_extend"},
        {KnownETs::PowerUpHint, "PowerUpHint", "power_up_hint", "hint"},
        {KnownETs::PowerUpSwap, "PowerUpSwap", "power_up_swap", "swap"},
        {KnownETs::PowerUpSuperSwap, "PowerUpSuperSwap", "power_up_super_swap", "super_swap"},
        {KnownETs::DirectRevealPowerup, "DirectRevealPowerup", "", "hint"},
        {KnownETs::SoloPowerupRevealWrong, "SoloRevealWrong", "solo_power_up_reveal_wrong"},
        {KnownETs::SoloPowerupRevealHint, "SoloRevealHint", "solo_power_up_reveal_hint"},
        {KnownETs::SoloPowerupRevealLetters5, "SoloRevealLetters", "solo_power_up_reveal_letters"},
        {KnownETs::WordlyPowerupRemove, "WordlyRemove", "wordly_power_up_remove"},
        {KnownETs::WordlyPowerupHighlight, "WordlyHighlight", "wordly_power_up_highlight"},
        {KnownETs::WordlyPowerupShow, "WordlyShow", "wordly_power_up_correct"},
    };
    const auto found = std::ranges::find(all, etid, &PowerUp::Etid);
    if (found == std::end(all)) throw std::logic_error(fmt::format("no power-up {}", etid));
    return *found;
}

bool AreCoinPricesShown() { return GetExperimentVariant(ExperimentNames::DtcPowerUps) != 0; }

PaidOffer OfferUse(int etid, std::string source, std::vector<game::PlayerCommand> effect,
                   std::function<int(int coins)> changePrice) {
    const auto coinPrice = [etid] { return OfferResource(etid, 1, {}).Price(); };
    return {
        .Price = [=]() -> std::optional<ResourcePrice> {
            if (CanPay({1, etid})) return ResourcePrice{1, etid};
            auto price = coinPrice();
            if (price && changePrice) price->Amount = changePrice(price->Amount);
            return price;
        },
        .Buy =
            [=](ResourcePrice price) {
                std::vector<game::PlayerCommand> commands;
                if (price.Etid != etid) {
                    commands.push_back(game::CreateResourceConversionCommand(etid, 1, source, price.Etid));
                    if (const int priceDifference = price.Amount - coinPrice()->Amount)
                        commands.push_back(game::CreateGrantResourceCommand(price.Etid, -priceDifference, source));
                }
                commands.push_back(game::CreateDeductPowerupCommand(etid, 1, source));
                commands.insert(commands.end(), effect.begin(), effect.end());
                return commands;
            },
        .OpenShop = [] { return game::FeatureHooks::OpenMiniShop(game::ShoppingContext::OOR); },
    };
}

} // namespace client
