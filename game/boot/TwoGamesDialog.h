#pragma once

#include "platform/draw/Text.h"
#include "services/identity/UserAccountManager.h"
#include "ui/BaseDialog.h"
#include "ui/Features.h"

namespace client {

/// Asks which of the player's two saves to continue. The player must choose one to close the dialog.
class TwoGamesDialog : public AnswerDialog<bool> {
public:
    /// The text keys of the dialog: its header, the names of the two saves, and an explanation.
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

    /// Opens the dialog. Returns true if the player continues the save `here`, and false for `elsewhere`.
    static platform::Task<bool> Ask(const game::Player& here, const game::Player& elsewhere,
                                    const Names& names = OfTwoDevices);
    static void Describe(platform::Description& d);
    void OnEscapePressed() override {}

private:
    struct Side {
        platform::Ref<platform::Text> title, lastAction, played, level, coins, gems, stars;
        static void Describe(platform::Description& d);
        void Show(const char* titleKey, const game::Player& player) const;
    };
    void Show() override;
    void OnHereTapped() { CloseWith(true); }
    void OnElsewhereTapped() { CloseWith(false); }

    platform::Ref<platform::Text> header, body;
    std::vector<Side> sides;
};

/// Prepares to move a guest's save to the account that the guest signs in to. If necessary, asks the player which of
/// the two saves to continue. `game` in the result is empty if the preparation has failed.
platform::Task<UserAccountManager::GuestTransfer> PrepareGuestTransfer(ServiceCaller accountCaller,
                                                                       std::int64_t playerId);

/// Offers the other saves on this device, one after the other. If the player chooses one, restarts the game with it.
platform::Task<void> OfferOtherGames();

/// Registers the dialog, and the row in the settings that leads to the other saves on this device.
void RegisterGameChoice(Features& features);

} // namespace client
