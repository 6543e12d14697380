#pragma once

#include "game/boot/OtherDevice.h"
#include "game/boot/PlayerActionLog.h"
#include "game/GameTest.h"
#include "game/world/Evening.h"
#include "game/world/Friend.h"
#include "game/world/Ledger.h"
#include "game/world/Sales.h"
#include "services/TestService.h"

namespace client {

/// Totals over all simulated evenings. Tables are matches for gems.
struct EveningTotals {
    int matches = 0, tables = 0, won = 0, sold = 0, actions = 0, helps = 0;
};

/// Several players on one real service. Robin plays the whole game; the friends play without a window.
class World : public TestService, public GameTest {
public:
    World(int friends, EveningTotals& sum);

    /// Plays these steps. Returns what went wrong, a line each.
    std::vector<std::string> Play(const Steps& steps);

    // --- Actions that simulated events consist of

    platform::Engine& Engine() { return *engine; }
    platform::Driver& GetDriver() { return driver; }
    /// Whether the game is running. A start may fail if there is no saved game and the service is away.
    static bool IsGameRunning() { return GameState::Player && GameState::LoadComplete && !GameState::IsRestarting; }
    /// Whether the game is online. The friends use the same program, so offline none of them can play.
    static bool IsOnline() { return !ApiHost().empty(); }
    /// Lets each friend take a turn that is due.
    void LetFriendsPlay(Random& dice);
    Friend& PickFriend(Random& dice) { return *friends[std::size_t(dice.Next(int(friends.size())))]; }
    std::int64_t RobinId() const { return account; }
    void TryRunUntilIdle(platform::Seconds limit = platform::Seconds(3)) { engine->RunUntilIdle(limit); }
    bool IsAtHome() const;
    /// Goes back until home is in front, and makes the next action count as Robin's. Returns whether home was reached.
    bool ReturnHome();
    void GoBack();
    /// Presses a random button in reach.
    void PressRandomButton(Random& dice);

    /// Kills the game, and opens it again.
    void KillGame();
    void KillService();
    /// Copies the service's data, so that RestoreData can restore them later.
    void BackUpData();
    void RestoreData();
    /// Changes the events that the service offers.
    void ChangeEvents(Random& dice);
    /// Sets how requests and answers fail from now on.
    void SetNetwork(std::function<void(backend::ServiceHost&)> trouble);
    /// Suspends the game for this time.
    void SuspendGame(platform::Seconds time);
    /// Lets a day end while the game is open.
    void PassMidnight();
    /// Sets the clock wrong by this much; 0 corrects it.
    void SetClockError(platform::Seconds error);

    /// Answers which of two games continues, or enters a new password, if the game asks. Returns whether it did.
    bool AnswerIdentityDialogs(Random& dice);
    /// Records an action of the player that changes no figure.
    void RecordPlayerAction();
    void PlayOnTablet(Random& dice);
    /// Opens the game on the tablet while the last save from here is still being uploaded.
    void PlayOnTabletDuringUpload(Random& dice);
    /// Continues on the other phone, the first time as a guest.
    void SwitchPhones();
    /// Adds an email address to the guest's account, or signs in if there is one already.
    void AttachEmailOrSignIn();
    /// Sets a new password through the link in a mail.
    void ChangePassword();
    /// Deletes the account, and begins as a new player.
    void DeleteAccount();
    /// Returns to the guest's game from before the sign-in.
    void ReturnToGuest();
    /// Continues a game that was not chosen before.
    void PlayOtherGame();
    /// Lets a visitor sign in on this phone, play and buy something. Then Robin, the phone's owner, signs in again.
    void LendPhone(Random& dice);

private:
    struct Phone {
        std::filesystem::path folder;
        game::Player savedPlayer = {}; ///< as it was when the phone was last used; without an id if it never was
    };

    void TestBody() override {}
    /// Prepares the record of a player of long standing.
    void BeginGame();
    void Do(const Step& step);
    void TouchScreen();
    void Open();
    void OnStart();
    void SetClocks(platform::Seconds later = {});
    /// Runs the work without network failures.
    void WithoutNetworkFaults(const std::function<void()>& work);
    void CheckGame();

    // --- Robin's devices
    bool IsSignedIn() const { return GameState::GameAccountId == account; }
    std::string Password() const { return fmt::format("secret {}", passwords); }
    /// Suspends the game, and finishes the upload of its save.
    void SuspendAndUpload();
    /// Returns all games, including those that were not chosen and those of other players.
    std::vector<game::Player> GamesOnAllDevices() const;
    void BeginAsVisitor(Random& dice);
    void GetPhoneBack(bool wasGuest);

    // --- The end of the evening
    void SettleAndReturnHome();
    void CloseDialogsUntilHome();
    void EndAllMatches();
    void ClaimPrizes();
    void CheckTotals();
    void CheckStakes();
    void CheckMatchStatistics();
    void CheckHelpRewards();
    void Add(std::vector<std::string> more) { std::ranges::move(more, std::back_inserter(faults)); }
    void Expect(bool isTrue, std::string otherwise) {
        if (!isTrue) faults.push_back(std::move(otherwise));
    }

    std::vector<std::unique_ptr<Friend>> friends;
    OtherDevice tablet;
    Sales sales;
    Ledger ledger;
    PlayerActionLog actionLog;
    game::Player lastSeen; ///< Robin's game on this phone, at the last check
    bool isPlayedElsewhere = false;
    TempFolder otherPhone;
    std::array<Phone, 2> phones{Phone{folder.Path()}, Phone{otherPhone.Path()}}; ///< the first one is in use
    std::int64_t account = 0;
    int passwords = 0;        ///< number of passwords so far; 0 without an email address
    std::int64_t visitor = 0; ///< the player who has borrowed a phone; 0 for none
    std::function<void(backend::ServiceHost&)> networkFault;
    std::set<std::string> oldTables; ///< matches for gems of a deleted account
    platform::Seconds clockError{0};
    std::optional<TempFolder> backup; ///< backup of the service's data
    int passwordsInBackup = 0;
    bool wasRestored = false; ///< the backup was restored, so the service has lost data
    std::vector<std::string> faults;
    EveningTotals& counts;
};

} // namespace client
