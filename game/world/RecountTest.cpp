// Implements the checks after each evening that the class World simulates. They find players who have lost or gained
// something without a reason.
#include "game/world/World.h"

#include "game/ClickableButtons.h"
#include "modes/events/EventPrizes.h"
#include "social/teams/HelpRewards.h"
#include "state/Feature.h"
#include "state/PlayerStats.h"

namespace client {

void World::SettleAndReturnHome() {
    host.Restart(); // ends all simulated failures of the service
    networkFault = {};
    clockError = {};
    SetClocks();
    TryRunUntilIdle();
    const auto lookAtTablet = [&] {
        // Opens the game on the tablet, which uploads the progress that was made offline there.
        const bool canLook = IsGameRunning() && IsSignedIn() && IsOnline();
        if (canLook) tablet.Open();
        isPlayedElsewhere |= canLook;
        return canLook;
    };
    const bool hasLooked = lookAtTablet();
    KillAndRestart();
    CloseDialogsUntilHome();
    for (int phone = 0; phone < 2 && phones[1].savedPlayer.id(); ++phone) {
        // Opens the game on the other phone, which uploads its progress, and then on this phone again.
        SwitchPhones();
        CloseDialogsUntilHome();
        if (IsSignedIn()) continue;
        AttachEmailOrSignIn();
        TryRunUntilIdle();
        CloseDialogsUntilHome();
    }
    Expect(IsSignedIn(), "Robin is still a guest");
    if (hasLooked || !lookAtTablet()) return;
    KillAndRestart();
    CloseDialogsUntilHome();
}

void World::CloseDialogsUntilHome() {
    Random dice(1);
    for (int i = 0; i < 30 && !IsAtHome(); ++i) {
        try {
            if (AnswerIdentityDialogs(dice)) {
            } else if (driver.IsShown("DuelJourneyConceedMatchDialog/concede")) {
                // Concede, because the other button would continue the match.
                driver.Tap("DuelJourneyConceedMatchDialog/concede");
            } else {
                driver.IsShown("ConfirmDialog/GreenButton") ? driver.Tap("ConfirmDialog/GreenButton") : GoBack();
            }
        } catch (const platform::DriveError&) { // the button has disappeared meanwhile: try again
        }
        TryRunUntilIdle();
    }
    std::vector<std::string> buttonPaths;
    for (const auto& [button, middle] : FindClickableButtons()) buttonPaths.push_back(button->node->Path());
    Expect(IsAtHome(),
           fmt::format("Robin cannot reach the home screen; visible buttons: {}", fmt::join(buttonPaths, ", ")));
    CheckGame();
}

/// Lets the friends concede all unfinished matches.
void World::EndAllMatches() {
    for (auto& one : friends) {
        one->Connect(*engine);
        one->RecordMissedResults(*engine);
        const auto all = one->Online().matches->AllMatches();
        for (const auto& [id, match] : all)
            if (!match.IsComplete()) one->ConcedeMatch(*engine, match);
    }
    AwaitResult(*engine, ServiceLocator::Social->Matches->RefreshMatches(true));
    TryRunUntilIdle();
    CheckGame();
    for (auto& one : friends) {
        one->RecordMissedResults(*engine);
        for (const auto& [id, match] : one->Online().matches->AllMatches()) {
            const Match* localMatch = ServiceLocator::Social->Matches->Find(id);
            counts.matches += match.TurnCount > 1;
            Expect(match.IsComplete(), "a match does not end");
            Expect(!localMatch ||
                       (localMatch->WinningPlayers == match.WinningPlayers && localMatch->TurnCount == match.TurnCount),
                   "Robin and a friend have different results of a match");
        }
    }
}

/// Checks that in matches for gems, one player has lost as many gems as the other has won. Skips matches whose gems are
/// not all known here.
void World::CheckStakes() {
    // For each match id, the gems that both players have won, minus those that they have lost. The result must be 0.
    std::map<std::string, int> balances;
    // Matches in which the player has neither paid the stake nor received a payout.
    std::set<std::string> unpaid;
    for (const auto& [id, stakesMatch] : GameState::Player->record.high_stakes().matches()) {
        balances[id] += Ledger::GainFrom(stakesMatch);
        const bool isUnpaid =
            stakesMatch.did_conclude() && !stakesMatch.has_deposited() && stakesMatch.reward_amount() == 0;
        if (isUnpaid && !ledger.HasOneSave()) unpaid.insert(id);
    }
    for (const auto& one : friends)
        for (const auto& [id, stakesMatch] : one->StakesMatches()) {
            balances[id] += stakesMatch.won - stakesMatch.paid;
            counts.won += stakesMatch.won != stakesMatch.paid;
        }
    std::erase_if(balances, [&](const auto& balance) {
        return oldStakesMatches.contains(balance.first) || unpaid.contains(balance.first);
    });
    const auto& recorded = GameState::Player->record.high_stakes().matches();
    for (const game::Player& game : SavesOnAllDevices())
        for (const auto& [id, stakesMatch] : game.high_stakes().matches()) {
            const auto known = recorded.find(id);
            // Skips a match that exists only in a guest's record, because there is no other record to compare its stake
            // with.
            const bool existsOnlyForGuest = game.id() != account && known == recorded.end();
            const bool isWonElsewhere = known != recorded.end() && stakesMatch.did_win() && !known->second.did_win();
            if (existsOnlyForGuest || (isWonElsewhere && !ledger.HasOneSave())) balances.erase(id);
        }
    for (const auto& one : friends)
        for (const auto& [id, match] : one->Online().matches->AllMatches())
            if (visitor && match.OpponentId() == visitor) {
                // The match was moved to the visitor, another player who borrowed Robin's phone. Skips the match if
                // Robin has neither won nor lost gems in it, since the visitor's gems are not counted.
                const auto known = recorded.find(id);
                if (known == recorded.end() || Ledger::GainFrom(known->second) == 0) balances.erase(id);
            }
    counts.stakesMatches += int(balances.size());
    for (const auto& [id, gems] : balances)
        Expect(gems == 0, fmt::format("the stakes of a match do not add up: {:+} gems", gems));
}

/// Checks that the player's statistics count the result of each match with a friend exactly once.
void World::CheckMatchStatistics() {
    if (!ledger.HasOneSave() || wasRestored) return;
    for (const auto& one : friends) {
        int won = 0, lost = 0, tied = 0;
        for (const auto& [id, match] : one->Online().matches->AllMatches()) {
            if (match.WasCancelled() || match.OpponentId() != account) continue;
            // The match is seen from the friend's side, so a win of the friend is a loss of the player.
            ++(match.WasDraw() ? tied : match.HasWon() ? lost : won);
        }
        const auto stats = game::GetVersusStats(GameState::Player->record, one->Id());
        const auto mine = stats ? stats->my_stats() : game::PlayerStatistics();
        Expect(std::tuple(mine.games_won(), mine.games_lost(), mine.games_tied()) == std::tuple(won, lost, tied),
               fmt::format("Robin has won {}, lost {} and drawn {} matches, but the statistics say {}, {} and {}", won,
                           lost, tied, mine.games_won(), mine.games_lost(), mine.games_tied()));
    }
}

/// Checks that the player got the reward for each help given, and for each help received that the service has recorded
/// as claimed.
void World::CheckHelpRewards() {
    host.Do([this](backend::Service& service) {
        for (const auto& [request, other] : service.GetContext().data.All<std::string, std::int64_t>(
                 "SELECT r.key, r.player FROM help_click c JOIN help_request r ON r.id = c.request WHERE c.player = ?1 "
                 "UNION SELECT r.key, c.player FROM help_click c JOIN help_request r ON r.id = c.request "
                 "WHERE r.player = ?1 AND c.is_claimed",
                 account)) {
            ++counts.helps;
            Expect(game::HasReceivedHelpReward(GameState::Player->record, request, other),
                   "the reward for a help request is missing");
        }
    });
}

/// Restarts the game until all prizes of events are claimed. The game claims them when it starts.
void World::ClaimPrizes() {
    constexpr int maxStarts = 4;
    const auto isUnlocked = [](const EventInstance& event) { return Feature::IsUnlocked(RulesOf(event.Type).Feature); };
    const auto hasClaimablePrize = [&] {
        return std::ranges::any_of(FindEventsWithUnclaimedGoals(), isUnlocked) ||
               std::ranges::any_of(FindUnclaimedEvents(), isUnlocked);
    };
    for (int starts = 0; starts < maxStarts && hasClaimablePrize(); ++starts) {
        SuspendAndUpload();
        engine->Resume(std::chrono::minutes(1));
        KillAndRestart();
        CloseDialogsUntilHome();
    }
    Expect(!hasClaimablePrize(), "the prize of an event is missing");
}

void World::CheckTotals() {
    CheckGame(); // the friends' last requests may have changed the player's record
    const game::Player& robin = GameState::Player->record;
    CheckStakes();
    CheckMatchStatistics();
    CheckHelpRewards();
    const auto allSaves = SavesOnAllDevices();
    Add(sales.FindPurchaseFaults(*GameState::Player, allSaves, visitor));
    counts.sold += sales.Count();
    const int gems = game::GetGems(*GameState::Player, GameTime::Now()), counted = Ledger::ExplainedGems(robin);
    Expect(
        gems == counted + ledger.OtherGems(),
        fmt::format("Robin has {} gems, but should have {} from purchases, stakes and codes and {} from other sources",
                    gems, counted, ledger.OtherGems()));
    const auto& prizes = robin.event_performance_log();
    Expect(std::set<std::string>(prizes.begin(), prizes.end()).size() == std::size_t(prizes.size()),
           "the prize of an event was paid twice");
    Add(actionLog.FindLostActions(robin, allSaves));
    counts.actions += actionLog.Count();
}

} // namespace client
