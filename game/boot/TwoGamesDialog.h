#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/Features.h"

namespace client {

/// The player has gone on with his game on two devices: he says which of the two it is from now on. Not closed without
/// an answer.
class TwoGamesDialog : public AnswerDialog<bool> {
public:
    /// Whether he stays with the one of this device.
    static platform::Task<bool> Ask(const game::Player& here, const game::Player& elsewhere);
    static void Describe(platform::Description& d);
    void OnEscapePressed() override {}

private:
    struct Side {
        platform::Ref<platform::Text> title, played, level, coins, gems;
        static void Describe(platform::Description& d);
        void Show(const char* titleKey, const game::Player& player) const;
    };
    void Show() override;
    void OnHereTapped() { CloseWith(true); }
    void OnElsewhereTapped() { CloseWith(false); }

    platform::Ref<platform::Text> header, body;
    std::vector<Side> sides;
};

/// The game that he did not choose stays in the settings: he may change his mind.
void RegisterTwoGames(Features& features);

} // namespace client
