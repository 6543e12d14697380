// Implements the actions of Robin, the main player, in the evenings that the class World simulates.
#include "game/world/World.h"

#include "economy/promo_codes/PromotionCodes.h"
#include "economy/store/StorePurchaseFlow.h"
#include "economy/wheel/WheelSpins.h"
#include "game/CorrectLetter.h"
#include "match/lobby/NewMatches.h"
#include "modes/letter_challenge/VaravManager.h"
#include "modes/solo/SoloStreak.h"
#include "social/teams/GameTeamManager.h"
#include "state/Feature.h"
#include "ui/places/HomeEntries.h"

namespace client {

namespace {

/// Taps the first of these buttons that is visible and not covered. Returns false if there is none.
bool TapFirst(World& world, std::initializer_list<const char*> buttons) {
    for (const char* button : buttons)
        if (world.GetDriver().IsShown(button)) try {
                world.GetDriver().Tap(button);
                return true;
            } catch (const platform::DriveError&) { // a dialog covers the button: try the next one
            }
    return false;
}

void AskFriend(World& world, Random& dice) {
    if (!world.ReturnHome()) return;
    const bool isDuel = dice.Next(3) == 0;
    const int stakes = isDuel ? 0 : std::array{0, 12, 60}[std::size_t(dice.Next(3))];
    WrapErrors(BeginAndOpen(*ServiceLocator::UI->ActiveScene(),
                            {.Source = "trial",
                             .Options = {.difficulty = "Easy", .format = isDuel ? "Duel" : "Default", .stakes = stakes},
                             .Opponent = world.PickFriend(dice).Id(),
                             .RequiresThisOpponent = true}));
}

void OpenMatch(World& world, Random& dice) {
    if (!world.ReturnHome()) return;
    std::vector<std::string> all;
    for (const auto& [id, match] : ServiceLocator::Social->Matches->AllMatches()) all.push_back(id);
    if (!all.empty()) ServiceLocator::Matches->OnOpenMatchRequested(PickRandom(all, dice));
}

/// Taps the button that a typical player would tap next, for example to close a dialog or to open a match. Does not
/// place letters.
void TapNext(World& world, Random& dice) {
    if (world.AnswerIdentityDialogs(dice)) return;
    TapFirst(world, {"ButtonGO", "BuyInButton", "take", "claim", "OKButton", "GreenButton", "keep", "StartGameBtn",
                     "ContinueButton", "SubmitButton"});
}

/// Takes a turn. If the player is on the home screen, first opens a match in which it is the player's turn.
void TakeTurn(World& world, Random& dice) {
    if (world.IsAtHome()) {
        std::vector<std::string> waiting;
        for (const auto& [id, match] : ServiceLocator::Social->Matches->AllMatches())
            if (!match.IsComplete() && match.IsMyTurn()) waiting.push_back(id);
        if (waiting.empty()) return;
        if (!TapFirst(world, {"MatchListView/ContinueButton[0]"})) // the button may be scrolled out of view
            ServiceLocator::Matches->OnOpenMatchRequested(PickRandom(waiting, dice));
    }
    for (int touches = 0; touches < 8; ++touches) {
        world.TryRunUntilIdle();
        if (!ServiceLocator::UI || world.AnswerIdentityDialogs(dice)) continue;
        if (TapFirst(world, {"BuyInButton", "play", "StartGameBtn", "ContinueButton"})) continue;
        if (!ShownBoard()) {
            world.GoBack();
        } else if (ShownBoard()->Model().Phase() == MatchPhase::Playing) {
            // Waits for this phase, because the buttons are visible earlier, but do not work yet.
            while (PlaceCorrectLetter(world.GetDriver())) world.TryRunUntilIdle(platform::Seconds(.5));
            return world.GetDriver().Tap("SubmitButton");
        }
    }
}

/// Plays with a friend until a match has ended, but at most eight turns.
void PlayToTheEnd(World& world, Random& dice) {
    if (!World::IsOnline()) return;
    AskFriend(world, dice);
    const auto countOver = [] {
        const auto& matches = ServiceLocator::Social->Matches->AllMatches();
        return std::ranges::count_if(matches, [](const auto& match) { return match.second.IsComplete(); });
    };
    constexpr int maxTurns = 8;
    const auto before = World::IsGameRunning() ? countOver() : 0;
    for (int turns = 0; turns < maxTurns && World::IsGameRunning() && World::IsOnline() && countOver() == before;
         ++turns) {
        TakeTurn(world, dice);
        world.TryRunUntilIdle();
        world.LetFriendsPlay(dice);
    }
}

void Buy(World& world, Random& dice) {
    if (!world.ReturnHome()) return;
    const std::vector<int> products = Sales::Products();
    WrapErrors(PurchaseProduct(PickRandom(products, dice), "trial"));
}

void EnterCode(World& world, Random& dice) {
    if (!world.ReturnHome()) return;
    WrapErrors(ApplyPromotionCode(fmt::format("GEMS{}", dice.Next(3))));
}

void Spin(World& world, Random&) {
    if (!world.ReturnHome()) return;
    WrapErrors(SpinWheel(game::KnownETs::PrizeWheelGameFinished, WheelPayment::Coins, "trial"));
}

/// Opens a random feature, or a random page of the tab bar.
void OpenPage(World& world, Random& dice) {
    if (!world.ReturnHome()) return;
    std::vector<int> unlockedFeatures;
    for (const auto* feature : GameState::Player->Templates().GetEntityTemplatesByTag(game::Feature))
        if (const int etid = feature->entity_template_id();
            HomeEntries::Get().HasDestination(etid) && Feature::IsUnlocked(etid))
            unlockedFeatures.push_back(etid);
    constexpr std::array tabs{"ACHIEVEMENTS", "LEAGUES", "EVENTS", "REWARDPASS"};
    if (dice.Next(4) == 0)
        HomeEntries::Get().tabRequested(PickRandom(tabs, dice), "trial");
    else
        HomeEntries::Get().OpenFeature(PickRandom(unlockedFeatures, dice), "trial");
}

void LookAround(World& world, Random& dice) {
    for (int touches = dice.Next(1, 6); touches > 0; --touches) {
        world.PressRandomButton(dice);
        world.TryRunUntilIdle();
    }
}

/// Opens the offer to restore a streak that ended because the player missed a day. Accepts it half of the time.
void KeepStreak(World& world, Random& dice) {
    if (!world.GetDriver().IsShown("KeepStreakDialog") && world.ReturnHome()) {
        if (dice.Next(2))
            WrapErrors(ServiceLocator::Varav->PlayDailyChallenge());
        else
            WrapErrors(OfferSoloStreak());
    }
    world.TryRunUntilIdle();
    if (dice.Next(2)) TapFirst(world, {"KeepStreakDialog/keep"});
}

void ChangeTeam(World& world, Random& dice) {
    if (!world.ReturnHome() || !GameTeamManager::IsAvailable()) return;
    const std::shared_ptr teams = ServiceLocator::Teams;
    if (!teams->MyTeam())
        WrapErrors(teams->CreateTeam({.Name = fmt::format("Sparrows {}", dice.Next(1000)), .Emblem = "Emblem_01"}));
    else if (dice.Next(3) == 0)
        WrapErrors(teams->LeaveTeam());
}

void HelpInTeam(World& world, Random& dice) {
    if (!world.ReturnHome() || !GameTeamManager::IsAvailable() || !ServiceLocator::Teams->MyTeam()) return;
    const std::shared_ptr teams = ServiceLocator::Teams;
    const std::vector<TeamMember> roster = teams->MyTeam()->Roster;
    for (const TeamMember& member : roster)
        for (const TeamMemberRequest& request : member.OutstandingRequests)
            for (int times = dice.Next(1, 3); times > 0; --times) {
                if (teams->CanClickRequest(request)) WrapErrors(teams->ClickRequest(request));
                if (teams->FindClickerToClaim(request)) WrapErrors(teams->ClaimRequest(request));
            }
    WrapErrors(teams->PostTeamRequest());
}

void ClearList(World& world, Random&) {
    if (world.ReturnHome()) TapFirst(world, {"trashButton"});
}

void ConcedeMatch(World& world, Random&) {
    if (world.ReturnHome()) TapFirst(world, {"concedeButton", "detailsButton"});
}

} // namespace

const std::vector<SimulatedEvent> robinEvents = {
    {"Robin asks for a match", 4, &AskFriend},
    {"Robin opens a match", 4, &OpenMatch},
    {"Robin takes a turn", 8, &TakeTurn},
    {"Robin plays to the end", 3, &PlayToTheEnd},
    {"Robin taps a button to continue", 8, &TapNext},
    {"Robin opens a page", 5, &OpenPage},
    {"Robin taps a random button", 2, [](World& world, Random& dice) { world.PressRandomButton(dice); }},
    {"Robin taps several random buttons", 4, &LookAround},
    {"Robin goes back", 2, [](World& world, Random&) { world.GoBack(); }},
    {"Robin concedes a match", 2, &ConcedeMatch},
    {"Robin clears the list of matches", 1, &ClearList},
    {"Robin buys something", 3, &Buy},
    {"Robin keeps a streak", 2, &KeepStreak},
    {"Robin enters a code", 1, &EnterCode},
    {"Robin spins a wheel", 1, &Spin},
    {"Robin makes some progress", 2, [](World& world, Random&) { world.RecordPlayerAction(); }},
    {"Robin plays on the tablet", 1, [](World& world, Random& dice) { world.PlayOnTablet(dice); }},
    {"Robin plays on the tablet during an upload", 1,
     [](World& world, Random& dice) { world.PlayOnTabletDuringUpload(dice); }},
    {"Robin adds an email address or signs in", 2, [](World& world, Random&) { world.AttachEmailOrSignIn(); }},
    {"Robin gets a new password", 1, [](World& world, Random&) { world.ChangePassword(); }},
    {"Robin deletes the account", 1,
     [](World& world, Random& dice) {
         // Deletes the account in only one of three cases, because that also deletes all progress that the test has
         // made so far.
         if (dice.Next(3) == 0) world.DeleteAccount();
     }},
    {"Robin founds a team or leaves it", 2, &ChangeTeam},
    {"Robin helps in his team", 2, &HelpInTeam},
    {"Robin switches to the other phone", 1, [](World& world, Random&) { world.SwitchPhones(); }},
    {"Robin returns to the guest's save", 2, [](World& world, Random&) { world.ReturnToGuest(); }},
    {"Robin chooses another save", 1, [](World& world, Random&) { world.OfferOtherSaves(); }},
    {"Robin lends the phone to a visitor", 1, [](World& world, Random& dice) { world.LendPhone(dice); }}};

} // namespace client
