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

/// What Robin has seen of what is his, and each change that his game has told of since.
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
    /// The program was killed: of the latest changes the disk may have all, some of the first, or none.
    void Cut() { uncertain = lines.size(); }
    /// One of his other games: it may go on at the next start.
    void MayGoOn(const game::Player& other) {
        if (other.id()) others.push_back(other);
        hasOneGame = false;
    }
    bool HasOneGame() const { return hasOneGame; }

    /// What is missing, or has come from nowhere, since he looked last. From now on this is what he has seen.
    std::vector<std::string> Look(const game::LivePlayer& player) {
        Purse now = PurseOf(player);
        std::vector<std::string> faults = Compare(now);
        const bool isAnother = !faults.empty() && std::ranges::any_of(others, [&](const game::Player& other) {
            return HasGoneOnFrom(other, player.record, now);
        });
        if (isAnother) faults.clear();
        // What he had bought in a game that he left without a network comes to this one later.
        const bool hasComeLater =
            !faults.empty() && lastRecord.id() == player.record.id() && HasGainedSince(lastRecord, player.record, now);
        if (hasComeLater) faults.clear();
        if (isAnother || hasComeLater || seen.empty()) gemsOtherwise = now.at(gems) - GemsCounted(player.record);
        if (isAnother) others.clear();
        Forget();
        seen = std::move(now);
        lastRecord = player.record;
        return faults;
    }
    /// What his record says of the gems that he has bought, had from codes, and won and lost at tables.
    static int GemsCounted(const game::Player& record) {
        int counted = record.gems_purchased() + record.applied_promotion_codes_size() * gemsInCode;
        for (const auto& [id, table] : record.high_stakes().matches()) counted += GainAt(table);
        return counted;
    }
    /// Whoever had too few gems for the table in the game that goes on has them taken from what he wins.
    static int GainAt(const game::HighStakesMatchState& table) {
        return (table.did_conclude() ? table.reward_amount() : 0) - (table.has_deposited() ? table.stakes_amount() : 0);
    }
    static constexpr int gemsInCode = 7;

    /// Somebody else plays here.
    void Forget() {
        seen.clear();
        lines.clear();
        uncertain = 0;
    }
    /// Neither bought, nor won at tables, nor from codes.
    int GemsOtherwise() const { return gemsOtherwise; }

private:
    static constexpr const char *gems = "e_resource_gems", *turns = "turns";
    /// By name. Beside them his turns, and each streak of days by the reason for which he pays to keep it.
    using Purse = std::map<std::string, int>;
    static bool IsResource(const std::string& what) { return what.starts_with("e_"); }
    struct Line {
        std::string what, why;
        int amount;
    };

    static Purse PurseOf(const game::LivePlayer& player) {
        Purse held{{turns, player.record.turns_completed()},
                   {"VaravKeepStreak", player.record.varav_state().streak()},
                   {"SoloKeepStreak", player.record.solo_game_state().meta_state().current_streak()}};
        for (const int etid : {game::KnownETs::Coins, game::KnownETs::ResourceGems, game::KnownETs::PowerUpHint,
                               game::KnownETs::PowerUpSwap, game::KnownETs::PowerUpTimeExtend})
            held[game::ET::GetName(etid)] = game::GetResourceValue(player, etid, GameTime::Now(), false);
        return held;
    }
    std::vector<std::string> Compare(const Purse& now) {
        std::vector<std::string> faults;
        const auto hasPaid = [this](const std::string& why) {
            return std::any_of(lines.begin() + std::ptrdiff_t(uncertain), lines.end(),
                               [&](const Line& line) { return line.why == why; });
        };
        for (const auto& [what, before] : seen)
            if (IsResource(what) ? !Explain(what, before, now.at(what))
                                 : now.at(what) < before && (what == turns || hasPaid(what)))
                faults.push_back(fmt::format("{}: {}, then {}{}", what, before, now.at(what), Tell(what)));
        return faults;
    }

    /// False where no changes lead from the one to the other. Those that do are booked.
    bool Explain(const std::string& what, int before, int now) {
        int sum = before + SumOf(what, uncertain, lines.size());
        for (std::size_t i = 0;; ++i) {
            if (sum == now) {
                Book(what, i);
                return true;
            }
            if (i == uncertain) return false;
            sum += SumOf(what, i, i + 1);
        }
    }
    int SumOf(const std::string& what, std::size_t begin, std::size_t end) const {
        int sum = 0;
        for (std::size_t i = begin; i < end; ++i) sum += lines[i].what == what ? lines[i].amount : 0;
        return sum;
    }
    /// All but those that the kill has taken.
    void Book(const std::string& what, std::size_t kept) {
        constexpr std::array counted{"DepositTableStakes", "WinStakesMatch", "IAP", "PromoCode"};
        if (what != gems) return;
        for (std::size_t i = 0; i < lines.size(); ++i)
            if ((i < kept || i >= uncertain) && lines[i].what == what && !Contains(counted, lines[i].why))
                gemsOtherwise += lines[i].amount;
    }
    std::string Tell(const std::string& what) const {
        std::string told;
        for (std::size_t i = 0; i < lines.size(); ++i) {
            if (i == uncertain && i > 0) told += ", killed";
            if (lines[i].what == what) told += fmt::format(", {} {:+}", lines[i].why, lines[i].amount);
        }
        return told;
    }

    /// Another game goes on: with what he cannot earn again from all of them, and what has happened in it since.
    bool HasGoneOnFrom(const game::Player& other, const game::Player& player, const Purse& now) {
        CountGainsOnce();
        const Purse begin = WithGainsOf(player, other);
        const auto isThere = [&](std::size_t first, std::size_t last) {
            return std::ranges::all_of(begin, [&](const auto& held) {
                const auto& [what, before] = held;
                return !IsResource(what) || now.at(what) == before + SumOf(what, first, last) +
                                                                SumOf(what, std::max(last, uncertain), lines.size());
            });
        };
        for (std::size_t first = 0; first <= lines.size(); ++first)
            for (std::size_t last = first; last <= std::max(first, uncertain); ++last)
                if (isThere(first, last)) return true;
        return false;
    }
    /// The same game: nothing else of it may be missing.
    bool HasGainedSince(const game::Player& before, const game::Player& player, const Purse& now) {
        CountGainsOnce();
        seen = WithGainsOf(player, before);
        return Compare(now).empty();
    }
    /// They are in the record, and come with it.
    void CountGainsOnce() {
        for (Line& line : lines)
            if (Contains(std::array{"IAP", "PromoCode", "SocialRequest", "SocialResponse", "Event"}, line.why))
                line.amount = 0;
    }
    static Purse WithGainsOf(const game::Player& player, const game::Player& other) {
        const std::shared_ptr analytics = std::exchange(ServiceLocator::Analytics, nullptr); // nothing is news
        game::LivePlayer there(ServiceLocator::GlobalEntityTemplateManager, other);
        const auto& commands = *platform::Engine::Get().Part<Features>().commands;
        for (const game::PlayerCommand& gain : game::FindMissingGains(there, player))
            game::RunCommand(commands, there, gain);
        ServiceLocator::Analytics = analytics;
        return PurseOf(there);
    }

    Purse seen;
    std::vector<Line> lines;
    std::size_t uncertain = 0; ///< so many of the first
    std::vector<game::Player> others;
    game::Player lastRecord; ///< as he has seen it
    int gemsOtherwise = 0;
    bool hasOneGame = true;
};

} // namespace client
