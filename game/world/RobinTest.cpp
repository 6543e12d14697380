// What Robin does, with the game before him.
#include "game/world/World.h"

#include "economy/promo_codes/PromotionCodes.h"
#include "economy/store/StorePurchaseFlow.h"
#include "economy/wheel/WheelSpins.h"
#include "game/RightLetter.h"
#include "match/lobby/NewMatches.h"
#include "social/teams/GameTeamManager.h"

namespace client {

namespace {

void AskFriend(World& world, Random& dice) {
    if (!world.BeginsAtHome()) return;
    const bool isDuel = dice.Next(3) == 0;
    const int stakes = isDuel ? 0 : std::array{0, 12, 60}[std::size_t(dice.Next(3))];
    WrapErrors(BeginAndOpen(*ServiceLocator::UI->ActiveScene(),
                            {.Source = "trial",
                             .Wish = {.difficulty = "Easy", .format = isDuel ? "Duel" : "Default", .stakes = stakes},
                             .Opponent = world.OneOf(dice).Id(),
                             .IsPersonal = true}));
}

void OpenMatch(World& world, Random& dice) {
    if (!world.BeginsAtHome()) return;
    std::vector<std::string> all;
    for (const auto& [id, match] : ServiceLocator::Social->Matches->AllMatches()) all.push_back(id);
    if (!all.empty()) ServiceLocator::Matches->OnMatchWanted(PickRandom(all, dice));
}

/// What leads on: through dialogs, into a match and through its turns.
void GoOn(World& world, Random& dice) {
    if (world.AnswerAboutHimself(dice)) return;
    for (const char* button : {"ButtonGO", "BuyInButton", "take", "claim", "OKButton", "GreenButton", "QuietButton",
                               "StartGameBtn", "ContinueButton", "SubmitButton"})
        if (world.Finger().IsShown(button)) return world.Finger().Tap(button);
}

/// On the board, as far as it lets him.
void TakeTurn(World& world, Random& dice) {
    if (world.IsAtHome()) {
        std::vector<std::string> waiting;
        for (const auto& [id, match] : ServiceLocator::Social->Matches->AllMatches())
            if (!match.IsComplete() && match.IsMyTurn()) waiting.push_back(id);
        if (waiting.empty()) return;
        ServiceLocator::Matches->OnMatchWanted(PickRandom(waiting, dice));
    }
    for (int touches = 0; touches < 5; ++touches) {
        world.Rest();
        if (!ServiceLocator::UI || world.AnswerAboutHimself(dice)) continue;
        constexpr std::array onTheWay{"BuyInButton", "play", "StartGameBtn", "ContinueButton"};
        const auto next =
            std::ranges::find_if(onTheWay, [&](const char* button) { return world.Finger().IsShown(button); });
        if (next != onTheWay.end()) {
            world.Finger().Tap(*next);
        } else if (ShownBoard() && world.Finger().IsShown("SubmitButton")) {
            while (PlaceRightLetter(world.Finger())) world.Rest(platform::Seconds(.5));
            return world.Finger().Tap("SubmitButton");
        }
    }
}

void Buy(World& world, Random& dice) {
    if (!world.BeginsAtHome()) return;
    constexpr std::array names{"e_iap_gem_bundle_01", "e_iap_gem_bundle_02", "e_iap_coin_bundle_02",
                               "e_iap_solo_bundle_low_payer"};
    const int product = GameState::Player->Templates()
                            .GetEntityTemplateByNameThisIsExpensive(PickRandom(names, dice))
                            ->entity_template_id();
    world.sales.Show(product);
    WrapErrors(PurchaseProduct(product, "trial"));
}

void EnterCode(World& world, Random& dice) {
    if (!world.BeginsAtHome()) return;
    WrapErrors(ApplyPromotionCode(fmt::format("GEMS{}", dice.Next(3))));
}

void Spin(World& world, Random&) {
    if (!world.BeginsAtHome()) return;
    WrapErrors(SpinWheel(game::KnownETs::PrizeWheelGameFinished, WheelPayment::Coins, "trial"));
}

void ChangeTeam(World& world, Random& dice) {
    if (!world.BeginsAtHome() || !GameTeamManager::IsAvailable()) return;
    const std::shared_ptr teams = ServiceLocator::Teams;
    if (teams->MyTeam())
        WrapErrors(teams->LeaveTeam());
    else
        WrapErrors(teams->CreateTeam({.Name = fmt::format("Sparrows {}", dice.Next(1000)), .Emblem = "Emblem_01"}));
}

void ClearList(World& world, Random&) {
    if (!world.BeginsAtHome()) return;
    if (world.Finger().IsShown("trashButton")) world.Finger().Tap("trashButton");
}

void GiveUp(World& world, Random&) {
    if (!world.BeginsAtHome()) return;
    if (world.Finger().IsShown("concedeButton"))
        world.Finger().Tap("concedeButton");
    else if (world.Finger().IsShown("detailsButton"))
        world.Finger().Tap("detailsButton");
}

} // namespace

const std::vector<Deed> robinsDeeds = {
    {"Robin asks for a match", 4, &AskFriend},
    {"Robin opens a match", 4, &OpenMatch},
    {"Robin takes a turn", 8, &TakeTurn},
    {"Robin goes on", 8, &GoOn},
    {"Robin touches something", 2, [](World& world, Random& dice) { world.TouchSomething(dice); }},
    {"Robin goes back", 2, [](World& world, Random&) { world.GoBack(); }},
    {"Robin gives up", 2, &GiveUp},
    {"Robin clears his list", 1, &ClearList},
    {"Robin buys something", 2, &Buy},
    {"Robin enters a code", 1, &EnterCode},
    {"Robin spins a wheel", 1, &Spin},
    {"Robin solves a puzzle", 2, [](World& world, Random&) { world.Solve(); }},
    {"Robin plays on his tablet", 1, [](World& world, Random& dice) { world.PlayOnTablet(dice); }},
    {"Robin says who he is", 2, [](World& world, Random&) { world.SayWhoHeIs(); }},
    {"Robin gets a new password", 1, [](World& world, Random&) { world.ChangePassword(); }},
    {"Robin founds a team or leaves it", 1, &ChangeTeam},
    {"Robin takes his other phone", 1, [](World& world, Random&) { world.ChangePhones(); }}};

} // namespace client
