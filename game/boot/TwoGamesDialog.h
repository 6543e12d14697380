#pragma once

#include "platform/draw/Text.h"
#include "services/identity/UserAccountManager.h"
#include "ui/BaseDialog.h"
#include "ui/Features.h"

namespace client {

/// The player has two games: he says which of the two it is from now on. Not closed without an answer.
class TwoGamesDialog : public AnswerDialog<bool> {
public:
    /// What the two are called, and what there is to know before he chooses.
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
    const Games& Shown() const { return About<Games>(); }

    /// Whether he stays with the one of this device.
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

/// A guest is about to sign in as this player, and may have a game in both places: he is asked which goes on, and the
/// other one is kept. What it returns carries that out; nothing where it failed, for instance without a connection.
platform::Task<UserAccountManager::BringAlong> BringAlongGuest(ServiceCaller next, std::int64_t playerId);

/// He may want to play one of his other games of this device.
platform::Task<void> ChangeGame();

/// The games that he did not choose stay in the settings.
void RegisterTwoGames(Features& features);

} // namespace client
