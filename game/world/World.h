#pragma once

#include "game/boot/Games.h"
#include "game/boot/OtherDevice.h"
#include "game/GameTest.h"
#include "game/world/Evening.h"
#include "game/world/Friend.h"
#include "game/world/Ledger.h"
#include "game/world/Sales.h"
#include "services/TestService.h"

namespace client {

/// What there was to count in the end, over all evenings.
struct Counts {
    int matches = 0, tables = 0, won = 0, sold = 0, deeds = 0, helps = 0;
};

/// Some people on one real service. Robin has the game before him; his friends play without a window.
class World : public TestService, public GameTest {
public:
    World(int friends, Counts& sum);

    /// What went wrong, a line each.
    std::vector<std::string> Play(const Steps& steps);

    // --- What deeds are made of

    platform::Engine& Engine() { return *engine; }
    platform::Driver& Finger() { return driver; }
    /// A start may also fail, when nobody has ever played there and the service is away.
    static bool HasBegun() { return GameState::Player && GameState::LoadComplete && !GameState::IsRestarting; }
    /// All of them reach the service by his program: where it goes on alone, nobody does.
    static bool IsOnline() { return !ApiHost().empty(); }
    /// Each of them a turn that waits for him.
    void LetFriendsPlay(Random& dice);
    Friend& OneOf(Random& dice) { return *friends[std::size_t(dice.Next(int(friends.size())))]; }
    std::int64_t Robin() const { return account; }
    void Rest(platform::Seconds limit = platform::Seconds(3)) { engine->RunUntilIdle(limit); }
    bool IsAtHome() const;
    /// What follows is his doing. From elsewhere he goes a few steps back first.
    bool BeginsAtHome();
    void GoBack();
    /// Touches something of what is in front.
    void TouchSomething(Random& dice);

    /// The program is gone in this moment; he opens it again.
    void KillGame();
    void KillService();
    /// The service's data as they are now, and later again.
    void CopyData();
    void PutDataBack();
    /// The owner offers something else from now on.
    void ChangeOffers(Random& dice);
    /// How requests and answers fare from now on.
    void SetNetwork(std::function<void(backend::ServiceHost&)> trouble);
    /// He does something else meanwhile.
    void GoAway(platform::Seconds time);
    /// Before his eyes.
    void PassMidnight();
    /// By this much, until it is right again with 0.
    void SetClockWrong(platform::Seconds error);

    /// Where he has two games he says which goes on, and after a new password that. Whether he was asked.
    bool AnswerAboutHimself(Random& dice);
    /// What he does himself, though no figure changes by it.
    void Solve();
    void PlayOnTablet(Random& dice);
    /// What he did last here is still on its way to the service when he opens the game there.
    void HurryToTablet(Random& dice);
    /// He lays this phone down and takes the other one. The first time he is a guest there.
    void ChangePhones();
    /// With an address his game is his on every phone. Who has one signs in with it.
    void SayWhoHeIs();
    /// By a link in his mail.
    void ChangePassword();
    /// From then on he is somebody new.
    void DeleteAccount();
    /// To what he played here before he signed in.
    void ReturnToGuest();
    /// One of those that he did not choose.
    void PlayOtherGame();
    /// Somebody else signs in here, plays and buys, and gives him his phone back.
    void LendPhone(Random& dice);

private:
    struct Phone {
        std::filesystem::path folder;
        game::Player left = {}; ///< as he saw it there last; without an id where he has not been yet
    };

    void TestBody() override {}
    /// As somebody who has played for long.
    void BeginGame();
    void Do(const Step& step);
    void Touch();
    void Open();
    void OnStart();
    void SetClocks(platform::Seconds later = {});
    /// Whoever has no window has a better line than he.
    void OnAGoodLine(const std::function<void()>& work);
    void Look();

    // --- His devices
    bool IsSignedIn() const { return GameState::GameAccountId == account; }
    std::string Password() const { return fmt::format("secret {}", passwords); }
    /// Nobody sees the game any more, and it is sent.
    void PutAway();
    /// Those that do not go on, too, and those of others.
    std::vector<game::Player> GamesOnAllDevices() const;
    void BeginAsVisitor(Random& dice);
    void GetPhoneBack(bool isGuests);

    // --- The end of the evening
    void GetHome();
    void ComeHome();
    void EndAllMatches();
    void TakePrizes();
    void CountAgain();
    void CountTables();
    void CountMatches();
    void CountHelps();
    void Add(std::vector<std::string> more) { std::ranges::move(more, std::back_inserter(faults)); }
    void Expect(bool isTrue, std::string otherwise) {
        if (!isTrue) faults.push_back(std::move(otherwise));
    }

    std::vector<std::unique_ptr<Friend>> friends;
    OtherDevice tablet;
    Sales sales;
    Ledger ledger;
    Games games;
    game::Player lastSeen; ///< his game here
    bool isPlayedElsewhere = false;
    TempFolder otherPhone;
    std::array<Phone, 2> phones{Phone{folder.Path()}, Phone{otherPhone.Path()}}; ///< the first is in his hand
    std::int64_t account = 0;
    int passwords = 0;        ///< so many has he had; none without an address
    std::int64_t visitor = 0; ///< who has borrowed a phone of his
    std::function<void(backend::ServiceHost&)> network;
    std::set<std::string> oldTables; ///< of somebody who is gone
    platform::Seconds clockError{0};
    std::optional<TempFolder> copy; ///< of the service's data
    int passwordsInCopy = 0;
    bool wasPutBack = false; ///< the service has forgotten something
    std::vector<std::string> faults;
    Counts& counts;
};

} // namespace client
