#pragma once

#include "match/lifecycle/OnlinePlayers.h"
#include "match/stakes/GameStakesManager.h"

namespace client {

/// A friend of Robin's who plays without a window. Pays and wins gems by the same rules as the game.
class Friend {
public:
    Friend(platform::Engine& engine, const std::string& address) : account(address) {
        account.SignIn();
        Connect(engine);
    }

    std::int64_t Id() const { return account.id; }
    /// Whether the connection is lost. A restart of Robin's game closes all connections of this process.
    bool IsDisconnected() const { return !online || session.expired(); }
    void Connect(platform::Engine& engine) {
        if (!IsDisconnected()) return;
        for (int tries = 1;; ++tries) try {
                online = ConnectPlayer(engine, account);
                session = ServiceLocator::Social;
                return;
            } catch (const std::runtime_error&) { // Robin's game was restarting
                if (tries == 9) throw;
            }
    }
    OnlinePlayer& Online() const { return *online; }

    /// Refreshes the list of matches, and books the result of each match for gems once. Repeats a payment that the
    /// service has not received, as the game would.
    void SettleMatches(platform::Engine& engine) {
        const bool isAnswered = AwaitAnswer(engine, online->social->Matches->RefreshMatches(true));
        if (!isAnswered) return;
        for (auto& [id, table] : tables) {
            if (table.isOver) continue;
            const Match* match = online->Find(id);
            bool isGone = false;
            if (!match || (!match->IsComplete() && !match->HasCurrentPlayerDepositedStakes())) {
                const MatchResponse answer =
                    AwaitAnswer(engine, online->social->Matches->DepositStakes(id, table.paid));
                isGone = answer.ErrorCode == int(game::Refusal::UnknownMatch);
                match = online->Find(id);
            }
            if (!isGone && (!match || !match->IsComplete())) continue;
            if (!ServiceLocator::GameStakes) return; // the rules are missing while Robin's game starts
            table.isOver = true;
            table.won = isGone ? table.paid : ServiceLocator::GameStakes->GetMatchConclusion(*match, true).Payout;
        }
    }
    void DepositStakes(platform::Engine& engine, const std::string& match, int gems) {
        tables.try_emplace(match, Table{.paid = gems});
        AwaitAnswer(engine, online->social->Matches->DepositStakes(match, gems));
    }

    /// Sends a request as the game would; empty if there is no answer.
    std::optional<json::object> Ask(std::string_view action, json::object members = {}) try {
        return account.Ask(action, std::move(members));
    } catch (const std::exception&) {
        return {};
    }

    /// Concedes a match. It is lost only if both players have taken a turn.
    void ConcedeMatch(platform::Engine& engine, const Match& match) {
        const auto by = match.TurnCount < 2 ? GivenUpBy::Nobody : GivenUpBy::Player;
        AwaitAnswer<bool>(engine, online->matches->Turns().ConcedeMatch(match, by));
    }

    struct Table {
        int paid = 0, won = 0;
        bool isOver = false;
    };
    /// Matches for gems in which this friend has paid, by their id.
    const std::map<std::string, Table>& Tables() const { return tables; }

private:
    std::map<std::string, Table> tables;
    backend::ServiceClient account;
    std::unique_ptr<OnlinePlayer> online;
    std::weak_ptr<SocialManager> session;
};

} // namespace client
