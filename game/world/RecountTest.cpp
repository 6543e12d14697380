// The end of an evening: everything settles, all players return home, and their possessions are recounted.
#include "game/world/World.h"

#include "game/ClickableButtons.h"
#include "modes/events/EventPrizes.h"
#include "social/teams/HelpRewards.h"
#include "state/Feature.h"
#include "state/PlayerStats.h"

namespace client {

void World::SettleAndReturnHome() {
    host.Restart(); // the service works normally again
    networkFault = {};
    clockError = {};
    SetClocks();
    TryRunUntilIdle();
    const auto lookAtTablet = [&] { // loads what was played offline on the tablet
        const bool canLook = IsGameRunning() && IsSignedIn() && IsOnline();
        if (canLook) tablet.Open();
        isPlayedElsewhere |= canLook;
        return canLook;
    };
    const bool hasLooked = lookAtTablet();
    KillGame();
    CloseDialogsUntilHome();
    for (int phone = 0; phone < 2 && phones[1].savedPlayer.id(); ++phone) { // the same on the other phone
        SwitchPhones();
        CloseDialogsUntilHome();
        if (IsSignedIn()) continue;
        AttachEmailOrSignIn();
        TryRunUntilIdle();
        CloseDialogsUntilHome();
    }
    Expect(IsSignedIn(), "he is still a guest");
    if (hasLooked || !lookAtTablet()) return;
    KillGame();
    CloseDialogsUntilHome();
}

void World::CloseDialogsUntilHome() {
    Random dice(1);
    for (int i = 0; i < 30 && !IsAtHome(); ++i) {
        try {
            if (AnswerIdentityDialogs(dice)) {
            } else if (driver.IsShown("DuelJourneyConceedMatchDialog/concede")) { // otherwise the match would continue
                driver.Tap("DuelJourneyConceedMatchDialog/concede");
            } else {
                driver.IsShown("ConfirmDialog/GreenButton") ? driver.Tap("ConfirmDialog/GreenButton") : GoBack();
            }
        } catch (const platform::DriveError&) { // the button has just disappeared
        }
        TryRunUntilIdle();
    }
    std::vector<std::string> seen;
    for (const auto& [button, middle] : FindClickableButtons()) seen.push_back(button->node->Path());
    Expect(IsAtHome(), fmt::format("Robin does not get home, he can touch: {}", fmt::join(seen, ", ")));
    CheckGame();
}

/// Lets the friends concede all matches that are not over.
void World::EndAllMatches() {
    for (auto& one : friends) {
        one->Connect(*engine);
        one->SettleMatches(*engine);
        const auto all = one->Online().matches->AllMatches();
        for (const auto& [id, match] : all)
            if (!match.IsComplete()) one->ConcedeMatch(*engine, match);
    }
    AwaitAnswer(*engine, ServiceLocator::Social->Matches->RefreshMatches(true));
    TryRunUntilIdle();
    CheckGame();
    for (auto& one : friends) {
        one->SettleMatches(*engine);
        for (const auto& [id, match] : one->Online().matches->AllMatches()) {
            const Match* localMatch = ServiceLocator::Social->Matches->Find(id);
            counts.matches += match.TurnCount > 1;
            Expect(match.IsComplete(), "a match goes on without end");
            Expect(!localMatch ||
                       (localMatch->WinningPlayers == match.WinningPlayers && localMatch->TurnCount == match.TurnCount),
                   "a match ended otherwise for him than for his friend");
        }
    }
}

/// At each table, one player's loss must be the other's gain.
void World::CheckStakes() {
    std::map<std::string, int> balances; // sum of all gains, by match
    std::set<std::string> unpaid;        // lost in a save that was given up; the other save had too few gems to pay
    for (const auto& [id, table] : GameState::Player->record.high_stakes().matches()) {
        balances[id] += Ledger::GainAt(table);
        const bool isUnpaid = table.did_conclude() && !table.has_deposited() && table.reward_amount() == 0;
        if (isUnpaid && !ledger.HasOneGame()) unpaid.insert(id);
    }
    for (const auto& one : friends)
        for (const auto& [id, table] : one->Tables()) {
            balances[id] += table.won - table.paid;
            counts.won += table.won != table.paid;
        }
    std::erase_if(balances, [&](const auto& balance) {
        return oldTables.contains(balance.first) || unpaid.contains(balance.first);
    });
    const auto& recorded = GameState::Player->record.high_stakes().matches();
    for (const game::Player& game : GamesOnAllDevices())
        for (const auto& [id, table] : game.high_stakes().matches()) {
            const auto known = recorded.find(id);
            const bool isGuests = game.id() != account && known == recorded.end(); // a guest's save that was given up
            const bool isWonElsewhere = known != recorded.end() && table.did_win() && !known->second.did_win();
            if (isGuests || (isWonElsewhere && !ledger.HasOneGame())) balances.erase(id);
        }
    for (const auto& one : friends)
        for (const auto& [id, match] : one->Online().matches->AllMatches())
            if (visitor && match.OpponentId() == visitor) { // continued by the visitor; Robin got the gems back
                const auto known = recorded.find(id);
                if (known == recorded.end() || Ledger::GainAt(known->second) == 0) balances.erase(id);
            }
    counts.tables += int(balances.size());
    for (const auto& [id, gems] : balances)
        Expect(gems == 0, fmt::format("{} gems were made or lost at a table", gems));
}

/// As long as no save was lost, Robin's statistics count the result of every match with a friend exactly once.
void World::CheckMatchStatistics() {
    if (!ledger.HasOneGame() || wasRestored) return;
    for (const auto& one : friends) {
        int won = 0, lost = 0, tied = 0;
        for (const auto& [id, match] : one->Online().matches->AllMatches()) {
            if (match.WasCancelled() || match.OpponentId() != account) continue;
            ++(match.WasDraw() ? tied : match.HasWon() ? lost : won); // from the friend's side
        }
        const auto stats = game::GetVersusStats(GameState::Player->record, one->Id());
        const auto mine = stats ? stats->my_stats() : game::PlayerStatistics();
        Expect(std::tuple(mine.games_won(), mine.games_lost(), mine.games_tied()) == std::tuple(won, lost, tied),
               fmt::format("he has won {}, lost {} and drawn {} matches, and his figures say {}, {} and {}", won, lost,
                           tied, mine.games_won(), mine.games_lost(), mine.games_tied()));
    }
}

/// Every help that the service has recorded, given or received, must have been paid.
void World::CheckHelpRewards() {
    host.Do([this](backend::Service& service) {
        for (const auto& [request, other] : service.GetContext().data.All<std::string, std::int64_t>(
                 "SELECT r.key, r.player FROM help_click c JOIN help_request r ON r.id = c.request WHERE c.player = ?1 "
                 "UNION SELECT r.key, c.player FROM help_click c JOIN help_request r ON r.id = c.request "
                 "WHERE r.player = ?1 AND c.is_claimed",
                 account)) {
            ++counts.helps;
            Expect(game::HasReceivedHelpReward(GameState::Player->record, request, other), "a help was never paid");
        }
    });
}

/// Each return to the home screen shows one dialog, so some prizes need several.
void World::ClaimPrizes() {
    constexpr int maxStarts = 4;
    const auto isUnlocked = [](const EventInstance& event) { // the current save may have too few turns for the feature
        return Feature::IsUnlocked(RulesOf(event.Type).Feature);
    };
    const auto isOwed = [&] {
        return std::ranges::any_of(FindEventsWithUnclaimedGoals(), isUnlocked) ||
               std::ranges::any_of(FindUnclaimedEvents(), isUnlocked);
    };
    for (int starts = 0; starts < maxStarts && isOwed(); ++starts) {
        SuspendAndUpload();
        engine->Resume(std::chrono::minutes(1));
        KillGame();
        CloseDialogsUntilHome();
    }
    Expect(!isOwed(), "the prize of an event never came");
}

void World::CheckTotals() {
    CheckGame(); // the game went on while the friends were queried
    const game::Player& robin = GameState::Player->record;
    CheckStakes();
    CheckMatchStatistics();
    CheckHelpRewards();
    const auto everywhere = GamesOnAllDevices();
    Add(sales.FindPurchaseFaults(*GameState::Player, everywhere, visitor));
    counts.sold += sales.Count();
    const int gems = game::GetGems(*GameState::Player, GameTime::Now()), counted = Ledger::ExplainedGems(robin);
    Expect(
        gems == counted + ledger.OtherGems(),
        fmt::format("he has {} gems: {} bought, won and from codes, {} otherwise", gems, counted, ledger.OtherGems()));
    const auto& prizes = robin.event_performance_log();
    Expect(std::set<std::string>(prizes.begin(), prizes.end()).size() == std::size_t(prizes.size()),
           "the prize of an event was paid twice");
    Add(actionLog.FindLostActions(robin, everywhere));
    counts.actions += actionLog.Count();
}

} // namespace client
