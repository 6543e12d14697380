#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "services/social/matches/Match.h"
#include "ui/BaseDialog.h"

namespace client {

/// Asks for the buy-in of a match for gems. Returns whether the player has paid.
class StakesBuyinPrompt : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(const Match& match);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnOkClicked() { WrapErrors(BeginBuyIn()); }
    platform::Task<void> BeginBuyIn();
    /// Closes the prompt if the match has ended meanwhile. Returns whether it was closed.
    bool CloseIfOver();

    platform::Ref<platform::Text> BodyText, RewardAmount, BoardSize;
    std::vector<platform::Ref<platform::Text>> BuyinAmount; // labels in the dialog and on its button
    platform::Ref<platform::Image> TableIcon;
    bool isPaying = false;
};

} // namespace client
