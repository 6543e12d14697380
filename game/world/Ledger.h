#pragma once

#include "analytics/AnalyticsManager.h"
#include "app/TimeManager.h"
#include "state/ET.h"
#include "state/Resources.h"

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

    /// What is missing, or has come from nowhere, since he looked last. From now on this is what he has seen.
    std::vector<std::string> Look(const game::LivePlayer& player) {
        std::vector<std::string> faults;
        std::map<std::string, int> now;
        for (const int etid : {game::KnownETs::Coins, game::KnownETs::ResourceGems, game::KnownETs::PowerUpHint,
                               game::KnownETs::PowerUpSwap, game::KnownETs::PowerUpTimeExtend}) {
            const std::string name = game::ET::GetName(etid);
            now[name] = game::GetResourceValue(player, etid, GameTime::Now(), false);
            if (seen.contains(name) && !Explain(name, seen.at(name), now[name]))
                faults.push_back(fmt::format("{}: {}, then {}{}", name, seen.at(name), now[name], Tell(name)));
        }
        now["turns"] = player.record.turns_completed();
        if (seen.contains("turns") && now["turns"] < seen.at("turns"))
            faults.push_back(fmt::format("{} turns, then {}", seen.at("turns"), now["turns"]));
        if (seen.empty()) gemsOtherwise = GemsOf(now) - GemsCounted(player.record);
        Forget();
        seen = std::move(now);
        return faults;
    }
    /// What his record says of the gems that he has bought, had from codes, and won and lost at tables.
    static int GemsCounted(const game::Player& record) {
        int gems = record.gems_purchased() + record.applied_promotion_codes_size() * gemsInCode;
        for (const auto& [id, table] : record.high_stakes().matches()) gems += GainAt(table);
        return gems;
    }
    /// Whoever had too few gems for the table in the game that goes on has them taken from what he wins.
    static int GainAt(const game::HighStakesMatchState& table) {
        return (table.did_conclude() ? table.reward_amount() : 0) - (table.has_deposited() ? table.stakes_amount() : 0);
    }
    static constexpr int gemsInCode = 7;

    /// Another game goes on.
    void Forget() {
        seen.clear();
        lines.clear();
        uncertain = 0;
    }
    /// Neither bought, nor won at tables, nor from codes.
    int GemsOtherwise() const { return gemsOtherwise; }

private:
    static int GemsOf(const std::map<std::string, int>& held) {
        return held.at(game::ET::GetName(game::KnownETs::ResourceGems));
    }
    struct Line {
        std::string what, why;
        int amount;
    };

    /// False where no changes lead from the one to the other. Those that do are booked.
    bool Explain(const std::string& what, int before, int now) {
        int sum = before;
        for (std::size_t i = uncertain; i < lines.size(); ++i) sum += lines[i].what == what ? lines[i].amount : 0;
        for (std::size_t i = 0;; ++i) {
            if (sum == now) {
                Book(what, i);
                return true;
            }
            if (i == uncertain) return false;
            sum += lines[i].what == what ? lines[i].amount : 0;
        }
    }
    /// All but those that the kill has taken.
    void Book(const std::string& what, std::size_t kept) {
        constexpr std::array counted{"DepositTableStakes", "WinStakesMatch", "IAP", "PromoCode"};
        if (what != "e_resource_gems") return;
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

    std::map<std::string, int> seen;
    std::vector<Line> lines;
    std::size_t uncertain = 0; ///< so many of the first
    int gemsOtherwise = 0;
};

} // namespace client
