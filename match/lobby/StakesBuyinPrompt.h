#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "services/social/matches/Match.h"
#include "ui/BaseDialog.h"

namespace client {

/// Somebody asks for a match that costs gems. Answers whether the player has paid.
class StakesBuyinPrompt : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(const Match& match);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnOkClicked() { WrapErrors(BeginBuyIn()); }
    platform::Task<void> BeginBuyIn();
    /// Whoever has asked for the match may take it back while the price is read.
    bool CloseIfOver();

    platform::Ref<platform::Text> BodyText, RewardAmount, BoardSize;
    std::vector<platform::Ref<platform::Text>> BuyinAmount; // also on the button
    platform::Ref<platform::Image> TableIcon;
    bool isPaying = false;
};

} // namespace client
