#pragma once

#include "analytics/AnalyticsManager.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "content/EntityTemplateManager.h"
#include "platform/scene/Engine.h"
#include "simulation/CommandRunner.h"
#include "state/ET.h"
#include "state/Resources.h"
#include "state/TrustedGains.h"
#include "ui/Features.h"

namespace client {

/// Checks that every change of the main player's resources matches the changes that the game has reported to analytics.
class Ledger {
public:
    void Listen(AnalyticsManager& analytics) {
        analytics.AddProvider([this](StatsAction action, const StatsProps& properties) {
            const bool isEarned = action == StatsAction::econ_resource_earned;
            if (!isEarned && action != StatsAction::econ_resource_spent) return;
            lines.push_back({std::get<std::string>(properties.at(StatsProp::entity_template_name)),
                             std::get<std::string>(properties.at(StatsProp::source)),
                             std::get<int>(properties.at(StatsProp::quantity)) * (isEarned ? 1 : -1)});
        });
    }
    /// Call this after the game's process was killed. The save on the disk may then lack the latest changes, although
    /// the game has reported them to analytics.
    void RecordKill() { unsavedLineCount = lines.size(); }
    /// Adds another save that the player may continue at the next start.
    void AddPossibleSave(const game::Player& other) {
        if (other.id()) possibleSaves.push_back(other);
        hasOneSave = false;
    }
    bool HasOneSave() const { return hasOneSave; }

    /// Compares the player's resources, turns and streaks with those at the last call. Returns a line for each wrong
    /// change, such as a gain of coins that the game has not reported to analytics.
    std::vector<std::string> FindFaults(const game::LivePlayer& player) {
        Balances now = GetBalances(player);
        std::vector<std::string> faults = Compare(now);
        const bool isOtherSave = !faults.empty() && std::ranges::any_of(possibleSaves, [&](const game::Player& other) {
            return HasContinuedFrom(other, player.record, now);
        });
        if (isOtherSave) faults.clear();
        // Purchases that were made in another save of the player reach this save later. They are no faults.
        const bool hasLateGains =
            !faults.empty() && lastRecord.id() == player.record.id() && HasGainedSince(lastRecord, player.record, now);
        if (hasLateGains) faults.clear();
        if (isOtherSave || hasLateGains || lastBalances.empty())
            otherGems = now.at(gems) - ExplainedGems(player.record);
        if (isOtherSave) possibleSaves.clear();
        Forget();
        lastBalances = std::move(now);
        lastRecord = player.record;
        return faults;
    }
    static int ExplainedGems(const game::Player& record) {
        int counted = record.gems_purchased() + record.applied_promotion_codes_size() * gemsInCode;
        for (const auto& [id, stakesMatch] : record.high_stakes().matches()) counted += GainFrom(stakesMatch);
        return counted;
    }
    /// Returns how many gems a match for gems has brought the player so far: the payout minus the buy-in.
    static int GainFrom(const game::HighStakesMatchState& stakesMatch) {
        return (stakesMatch.did_conclude() ? stakesMatch.reward_amount() : 0) -
               (stakesMatch.has_deposited() ? stakesMatch.stakes_amount() : 0);
    }
    static constexpr int gemsInCode = 7;

    /// Forgets the last amounts and the reported changes, so that the next comparison starts afresh. Call this when
    /// another player uses the device.
    void Forget() {
        lastBalances.clear();
        lines.clear();
        unsavedLineCount = 0;
    }
    /// Returns the sum of all gains and expenses of gems, except purchases, promotion codes and matches for gems.
    int OtherGems() const { return otherGems; }

private:
    static constexpr const char *gems = "e_resource_gems", *turns = "turns";
    /// The player's resources, turns and streak lengths, each by its name.
    using Balances = std::map<std::string, int>;
    static bool IsResource(const std::string& resource) { return resource.starts_with("e_"); }
    struct Line {
        std::string resource, reason;
        int amount;
    };

    static Balances GetBalances(const game::LivePlayer& player) {
        Balances held{{turns, player.record.turns_completed()},
                      {"VaravKeepStreak", player.record.varav_state().streak()},
                      {"SoloKeepStreak", player.record.solo_game_state().meta_state().current_streak()}};
        for (const int etid : {game::KnownETs::Coins, game::KnownETs::ResourceGems, game::KnownETs::PowerUpHint,
                               game::KnownETs::PowerUpSwap, game::KnownETs::PowerUpTimeExtend})
            held[game::ET::GetName(etid)] = game::GetResourceValue(player, etid, GameTime::Now(), false);
        return held;
    }
    std::vector<std::string> Compare(const Balances& now) {
        std::vector<std::string> faults;
        const auto hasPaid = [this](const std::string& reason) {
            return std::any_of(lines.begin() + std::ptrdiff_t(unsavedLineCount), lines.end(),
                               [&](const Line& line) { return line.reason == reason; });
        };
        for (const auto& [resource, before] : lastBalances)
            if (IsResource(resource) ? !MatchReportedChanges(resource, before, now.at(resource))
                                     : now.at(resource) < before && (resource == turns || hasPaid(resource)))
                faults.push_back(
                    fmt::format("{}: {}, then {}{}", resource, before, now.at(resource), DescribeChanges(resource)));
        return faults;
    }

    /// Checks whether the changes reported to analytics explain the difference between two amounts. If so, adds changes
    /// of gems to `otherGems`.
    bool MatchReportedChanges(const std::string& resource, int before, int now) {
        int sum = before + SumOf(resource, unsavedLineCount, lines.size());
        for (std::size_t i = 0;; ++i) {
            if (sum == now) {
                AddOtherGems(resource, i);
                return true;
            }
            if (i == unsavedLineCount) return false;
            sum += SumOf(resource, i, i + 1);
        }
    }
    int SumOf(const std::string& resource, std::size_t begin, std::size_t end) const {
        int sum = 0;
        for (std::size_t i = begin; i < end; ++i) sum += lines[i].resource == resource ? lines[i].amount : 0;
        return sum;
    }
    /// Adds the reported changes of gems to `otherGems`, except those that ExplainedGems() already counts.
    void AddOtherGems(const std::string& resource, std::size_t savedLineCount) {
        constexpr std::array counted{"DepositTableStakes", "WinStakesMatch", "IAP", "PromoCode"};
        if (resource != gems) return;
        for (std::size_t i = 0; i < lines.size(); ++i)
            if ((i < savedLineCount || i >= unsavedLineCount) && lines[i].resource == resource &&
                !Contains(counted, lines[i].reason))
                otherGems += lines[i].amount;
    }
    std::string DescribeChanges(const std::string& resource) const {
        std::string text;
        for (std::size_t i = 0; i < lines.size(); ++i) {
            if (i == unsavedLineCount && i > 0) text += ", killed";
            if (lines[i].resource == resource) text += fmt::format(", {} {:+}", lines[i].reason, lines[i].amount);
        }
        return text;
    }

    /// Whether the reported changes explain how the amounts in the save `other` became the current amounts `now`. If
    /// so, the player may have continued this save.
    bool HasContinuedFrom(const game::Player& other, const game::Player& player, const Balances& now) {
        IgnoreTrustedGainReports();
        const Balances begin = WithGainsOf(player, other);
        const auto isExplained = [&](std::size_t first, std::size_t last) {
            return std::ranges::all_of(begin, [&](const auto& held) {
                const auto& [resource, before] = held;
                return !IsResource(resource) ||
                       now.at(resource) == before + SumOf(resource, first, last) +
                                               SumOf(resource, std::max(last, unsavedLineCount), lines.size());
            });
        };
        for (std::size_t first = 0; first <= lines.size(); ++first)
            for (std::size_t last = first; last <= std::max(first, unsavedLineCount); ++last)
                if (isExplained(first, last)) return true;
        return false;
    }
    /// Whether the player can have reached the current balances from the save `before`. The changes reported to
    /// analytics and trusted gains, such as purchases, must explain all differences.
    bool HasGainedSince(const game::Player& before, const game::Player& player, const Balances& now) {
        IgnoreTrustedGainReports();
        lastBalances = WithGainsOf(player, before);
        return Compare(now).empty();
    }
    /// Sets the amounts of reported purchases and other trusted gains to 0. WithGainsOf() already adds these gains, so
    /// they would count twice.
    void IgnoreTrustedGainReports() {
        for (Line& line : lines)
            if (Contains(std::array{"IAP", "PromoCode", "SocialRequest", "SocialResponse", "Event"}, line.reason))
                line.amount = 0;
    }
    static Balances WithGainsOf(const game::Player& player, const game::Player& other) {
        // Prevents the following commands from reporting to analytics.
        const std::shared_ptr analytics = std::exchange(ServiceLocator::Analytics, nullptr);
        game::LivePlayer otherPlayer(ServiceLocator::GlobalEntityTemplateManager, other);
        const auto& commands = *platform::Engine::Get().Part<Features>().commands;
        for (const game::PlayerCommand& gain : game::FindMissingGains(otherPlayer, player))
            game::RunCommand(commands, otherPlayer, gain);
        ServiceLocator::Analytics = analytics;
        return GetBalances(otherPlayer);
    }

    Balances lastBalances;
    std::vector<Line> lines;
    /// Number of changes in `lines` that were reported before the game's process was last killed. The save on the disk
    /// may lack them.
    std::size_t unsavedLineCount = 0;
    std::vector<game::Player> possibleSaves;
    game::Player lastRecord; ///< the player's record at the last call of FindFaults
    int otherGems = 0;
    bool hasOneSave = true;
};

} // namespace client
