#pragma once

#include "platform/draw/Text.h"
#include "services/identity/UserAccountManager.h"
#include "ui/BaseDialog.h"
#include "ui/Features.h"

namespace client {

/// Asks which of the player's two games continues. It cannot be closed without an answer.
class TwoGamesDialog : public AnswerDialog<bool> {
public:
    /// Text keys: the header, the names of the two games, and an explanation.
    struct Names {
        const char *header, *here, *elsewhere, *body;
    };
    static constexpr Names OfTwoDevices{"two_games_header", "two_games_here", "two_games_elsewhere", "two_games_body"},
        OfGuestAndAccount{"two_games_of_one", "two_games_here", "two_games_account", "two_games_body_guest"},
        OfNowAndBefore{"two_games_of_one", "two_games_now", "two_games_other", "two_games_body"};

    struct Games {
        game::Player here, elsewhere;
        Names names;
    };
    const Games& GetGames() const { return GetSubject<Games>(); }

    /// Returns whether the game of this device continues.
    static platform::Task<bool> Ask(const game::Player& here, const game::Player& elsewhere,
                                    const Names& names = OfTwoDevices);
    static void Describe(platform::Description& d);
    void OnEscapePressed() override {}

private:
    struct Side {
        platform::Ref<platform::Text> title, game, played, level, coins, gems, stars;
        static void Describe(platform::Description& d);
        void Show(const char* titleKey, const game::Player& player) const;
    };
    void Show() override;
    void OnHereTapped() { CloseWith(true); }
    void OnElsewhereTapped() { CloseWith(false); }

    platform::Ref<platform::Text> header, body;
    std::vector<Side> sides;
};

/// Called before a guest signs in as this player. If both have a game, asks which one continues, and keeps the other.
/// Returns a function that carries out the choice; empty if it failed, for instance without a connection.
platform::Task<UserAccountManager::GuestTransfer> PrepareGuestTransfer(ServiceCaller accountCaller,
                                                                       std::int64_t playerId);

/// Offers the other games on this device, one after the other.
platform::Task<void> OfferOtherGames();

/// Registers the dialog, and the settings line that leads to games that were not chosen.
void RegisterGameChoice(Features& features);

} // namespace client
