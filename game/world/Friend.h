#pragma once

#include "match/lifecycle/OnlinePlayers.h"
#include "match/stakes/GameStakesManager.h"

namespace client {

/// A simulated friend of the main player in `World`. Plays without a window, directly through the service. Pays and
/// wins gems by the same rules as the game.
class Friend {
public:
    Friend(platform::Engine& engine, const std::string& address) : account(address) {
        account.SignIn();
        Connect(engine);
    }

    std::int64_t Id() const { return account.id; }
    /// Whether the friend must connect again. The friend runs in the same process as the main player's game. When that
    /// game restarts, it closes all connections, including the friend's.
    bool IsDisconnected() const { return !online || session.expired(); }
    void Connect(platform::Engine& engine) {
        if (!IsDisconnected()) return;
        for (int tries = 1;; ++tries) try {
                online = ConnectPlayer(engine, account);
                session = ServiceLocator::Social;
                return;
            } catch (const std::runtime_error&) { // the main player's game was restarting: try again
                if (tries == 9) throw;
            }
    }
    OnlinePlayer& Online() const { return *online; }

    /// Loads the friend's matches, and records the gems won in matches that have ended. If the service has not received
    /// the friend's stake for a match, sends it again.
    void RecordMissedResults(platform::Engine& engine) {
        const bool isAnswered = AwaitResult(engine, online->social->Matches->RefreshMatches(true));
        if (!isAnswered) return;
        for (auto& [id, stakesMatch] : stakesMatches) {
            if (stakesMatch.isOver) continue;
            const Match* match = online->Find(id);
            bool isGone = false;
            if (!match || (!match->IsComplete() && !match->HasCurrentPlayerDepositedStakes())) {
                const MatchResponse answer =
                    AwaitResult(engine, online->social->Matches->DepositStakes(id, stakesMatch.paid));
                isGone = answer.ErrorCode == int(game::Refusal::UnknownMatch);
                match = online->Find(id);
            }
            if (!isGone && (!match || !match->IsComplete())) continue;
            // While the main player's game is starting, the rules that determine the payout are not loaded yet. The
            // next call tries again.
            if (!ServiceLocator::GameStakes) return;
            stakesMatch.isOver = true;
            stakesMatch.won =
                isGone ? stakesMatch.paid : ServiceLocator::GameStakes->GetMatchConclusion(*match, true).Payout;
        }
    }
    void DepositStakes(platform::Engine& engine, const std::string& match, int gems) {
        stakesMatches.try_emplace(match, StakesMatch{.paid = gems});
        AwaitResult(engine, online->social->Matches->DepositStakes(match, gems));
    }

    /// Sends a request to the service. Returns an empty value if there is no answer.
    std::optional<json::object> Ask(std::string_view action, json::object members = {}) try {
        return account.Ask(action, std::move(members));
    } catch (const std::exception&) {
        return {};
    }

    /// Concedes a match. If not both players have taken a turn yet, neither of them loses.
    void ConcedeMatch(platform::Engine& engine, const Match& match) {
        const auto by = match.TurnCount < 2 ? GivenUpBy::Nobody : GivenUpBy::Player;
        AwaitResult<bool>(engine, online->matches->Turns().ConcedeMatch(match, by));
    }

    struct StakesMatch {
        int paid = 0, won = 0;
        bool isOver = false;
    };
    /// Returns the matches for gems in which this friend has paid the stake. The keys are the ids of the matches.
    const std::map<std::string, StakesMatch>& StakesMatches() const { return stakesMatches; }

private:
    std::map<std::string, StakesMatch> stakesMatches;
    backend::ServiceClient account;
    std::unique_ptr<OnlinePlayer> online;
    std::weak_ptr<SocialManager> session;
};

} // namespace client
