#pragma once

#include "match/lifecycle/OnlinePlayers.h"
#include "match/stakes/GameStakesManager.h"

namespace client {

/// Somebody who plays with others without a window, and keeps his purse as the game does.
class Friend {
public:
    Friend(platform::Engine& engine, const std::string& address) : account(address) {
        account.SignIn();
        Connect(engine);
    }

    std::int64_t Id() const { return account.id; }
    /// A game that begins anew ends all lines of this program.
    bool IsAway() const { return !online || session.expired(); }
    void Connect(platform::Engine& engine) {
        if (!IsAway()) return;
        for (int tries = 1;; ++tries) try {
                online = ConnectPlayer(engine, account);
                session = ServiceLocator::Social;
                return;
            } catch (const std::runtime_error&) { // it has just begun anew
                if (tries == 9) throw;
            }
    }
    OnlinePlayer& Online() const { return *online; }

    /// What the list says now; what is over is paid out once. What he has paid is told again where it was not heard, as
    /// his game would.
    void Look(platform::Engine& engine) {
        const bool isAnswered = AwaitAnswer(engine, online->social->Matches->RefreshMatches(true));
        if (!isAnswered) return;
        for (auto& [id, table] : tables) {
            if (table.isOver) continue;
            const Match* match = online->Find(id);
            bool isGone = false;
            if (!match || (!match->IsComplete() && !match->HasCurrentPlayerDepositedStakes())) {
                const MatchAnswer told = AwaitAnswer(engine, online->social->Matches->DepositStakes(id, table.paid));
                isGone = told.ErrorCode == int(game::Refusal::UnknownMatch);
                match = online->Find(id);
            }
            if (!isGone && (!match || !match->IsComplete())) continue;
            if (!ServiceLocator::GameStakes) return; // Robin's game begins, which has the rules
            table.isOver = true;
            table.won = isGone ? table.paid : ServiceLocator::GameStakes->GetMatchConclusion(*match, true).Payout;
        }
    }
    void Pay(platform::Engine& engine, const std::string& match, int gems) {
        tables.try_emplace(match, Table{.paid = gems});
        AwaitAnswer(engine, online->social->Matches->DepositStakes(match, gems));
    }

    /// What the game would send for him: none where nobody answers.
    std::optional<json::object> Ask(std::string_view action, json::object members = {}) try {
        return account.Ask(action, std::move(members));
    } catch (const std::exception&) {
        return {};
    }

    /// He loses only where both have played.
    void GiveUp(platform::Engine& engine, const Match& match) {
        const auto by = match.TurnCount < 2 ? GivenUpBy::Nobody : GivenUpBy::Player;
        AwaitAnswer<bool>(engine, online->matches->Turns().ConcedeMatch(match, by));
    }

    struct Table {
        int paid = 0, won = 0;
        bool isOver = false;
    };
    /// By match: those for gems in which he has paid.
    const std::map<std::string, Table>& Tables() const { return tables; }

private:
    std::map<std::string, Table> tables;
    backend::ServiceClient account;
    std::unique_ptr<OnlinePlayer> online;
    std::weak_ptr<SocialManager> session;
};

} // namespace client
