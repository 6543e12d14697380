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

/// Totals of all simulated evenings. `won` counts the matches for gems in which one player has won gems from the other.
struct EveningTotals {
    int matches = 0, stakesMatches = 0, won = 0, sold = 0, actions = 0, helps = 0;
};

/// Simulates an evening in which several players use one real service.
class World : public TestService, public GameTest {
public:
    World(int friends, EveningTotals& sum);

    /// Plays these steps, then checks what all players own. Returns a line for each fault.
    std::vector<std::string> Play(const Steps& steps);

    // --- Actions that the simulated events call

    platform::Engine& Engine() { return *engine; }
    platform::Driver& GetDriver() { return driver; }
    /// Whether the game has started completely. A start fails if there is no save and the service is unreachable.
    static bool IsGameRunning() { return GameState::Player && GameState::LoadComplete && !GameState::IsRestarting; }
    /// Whether the main player's game is connected to the service. The simulated friends play only then.
    static bool IsOnline() { return !ApiHost().empty(); }
    /// Lets each friend take a turn if it is the friend's turn in a match.
    void LetFriendsPlay(Random& dice);
    Friend& PickFriend(Random& dice) { return *friends[std::size_t(dice.Next(int(friends.size())))]; }
    std::int64_t RobinId() const { return account; }
    void TryRunUntilIdle(platform::Seconds limit = platform::Seconds(3)) { engine->RunUntilIdle(limit); }
    bool IsAtHome() const;
    bool ReturnHome();
    void GoBack();
    /// Presses a random button that is not covered. If a dialog about the player's account is open, answers that dialog
    /// instead.
    void PressRandomButton(Random& dice);

    /// Kills the game and starts it again.
    void KillAndRestart();
    void KillService();
    /// Copies the service's data, so that RestoreData can restore them later.
    void BackUpData();
    void RestoreData();
    /// Makes a random change to the service's configuration: changes the schedule of an event or of the league, or
    /// removes an event.
    void ChangeEvents(Random& dice);
    /// Simulates network failures from now on. `configureFaults` sets them up on the service; an empty function ends
    /// all failures.
    void SetNetworkFaults(std::function<void(backend::ServiceHost&)> configureFaults);
    /// Suspends the game for this time, then resumes it.
    void SuspendGame(platform::Seconds time);
    /// Advances the time beyond midnight while the game is open.
    void PassMidnight();
    /// Sets the error of the service's clock, and restarts the game, which takes its time from this clock.
    void SetClockError(platform::Seconds error);

    /// Answers the dialog that asks for the new password, the one that reports a deleted account, or the one that asks
    /// which of two saves to continue. Returns false if none of them is open.
    bool AnswerIdentityDialogs(Random& dice);
    /// Simulates an action of the player that must not be lost: sets a new flag in the save, and records a turn.
    void RecordPlayerAction();
    void PlayOnTablet(Random& dice);
    /// Plays on the tablet while this phone is still uploading its last save.
    void PlayOnTabletDuringUpload(Random& dice);
    /// Continues on the player's other phone. The first time, the player is a guest there.
    void SwitchPhones();
    /// Adds an e-mail address to the guest's account. If the player already has an account with this address, signs in
    /// to it.
    void AttachEmailOrSignIn();
    /// Requests a password e-mail, and sets a new password through its link.
    void ChangePassword();
    /// Deletes the account and starts again as a new player.
    void DeleteAccount();
    /// Returns to the save that the guest had on this phone before signing in.
    void ReturnToGuest();
    /// Opens the dialog that offers the other saves on this phone.
    void OfferOtherSaves();
    /// Lets a visitor sign in on this phone, play and buy something. Then the main player signs in again.
    void LendPhone(Random& dice);

private:
    struct Phone {
        std::filesystem::path folder;
        /// The player's record at the last switch from this phone to the other one; its id is 0 if there is none.
        game::Player savedPlayer = {};
    };

    void TestBody() override {}
    /// Gives the current account the progress of an experienced player. Clears what the checks have recorded so far.
    void BeginGame();
    void Do(const Step& step);
    void TouchScreen();
    void Open();
    void OnStart();
    void SetClocks(platform::Seconds later = {});
    /// Calls `work` while the simulated network failures are turned off.
    void WithoutNetworkFaults(const std::function<void()>& work);
    void CheckGame();

    // --- The main player's devices
    bool IsSignedIn() const { return GameState::GameAccountId == account; }
    std::string Password() const { return fmt::format("secret {}", passwordCount); }
    /// Suspends the game and waits until its save is uploaded.
    void SuspendAndUpload();
    /// Returns all saves on the two phones and the tablet, including discarded ones.
    std::vector<game::Player> SavesOnAllDevices() const;
    void BeginAsVisitor(Random& dice);
    void GetPhoneBack(bool wasGuest);

    // --- The checks at the end of the evening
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
    game::Player lastCheckedRecord; ///< the main player's record on this phone at the last check
    bool isPlayedElsewhere = false;
    TempFolder otherPhone;
    std::array<Phone, 2> phones{Phone{folder.Path()}, Phone{otherPhone.Path()}}; ///< the first phone is the one in use
    std::int64_t account = 0;
    int passwordCount = 0;    ///< how many passwords the account has had; 0 if it has no e-mail address yet
    std::int64_t visitor = 0; ///< id of the player who has borrowed the phone; 0 if it was never borrowed
    std::function<void(backend::ServiceHost&)> networkFault;
    std::set<std::string> oldStakesMatches; ///< matches for gems that were played with an account that is deleted now
    platform::Seconds clockError{0};
    std::optional<TempFolder> backup; ///< backup of the service's data
    int passwordCountInBackup = 0;
    bool wasRestored = false; ///< whether the service has lost data, because the backup was restored
    std::vector<std::string> faults;
    EveningTotals& counts;
};

} // namespace client
