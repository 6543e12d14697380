#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/ScratchSurface.h"
#include "ui/BaseDialog.h"

namespace client {

struct Features;

/// A field of a scratch card, with a prize on it.
class ScratchCardItemUI : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Setup(const game::ScratchCardReward& reward);
    void ShowWinningVisuals();

private:
    platform::Ref<platform::Text> amountText;
    platform::Ref<platform::Node> rewardIcon, winningVisuals;
};

/// A scratch card that costs a video. The player wins the prize that appears three times. The prize is granted after
/// the video, before the player scratches.
class ScratchCardDialog : public AnswerDialog<bool> {
public:
    /// Shows the dialog and completes when it is closed. Returns true, whether or not the player has scratched.
    static platform::Task<bool> Display(int entityTemplateId);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void AddFields(const google::protobuf::RepeatedPtrField<game::ScratchCardReward>& rewards, int winner);
    platform::DetachedTask<void> Claim();
    void OnScratchCardButtonClick() { WrapErrors(Claim()); }
    void OnScratchingProgress();
    platform::Task<void> Celebrate();

    platform::Ref<platform::ScratchSurface> scratchCardManager;
    float scratchCardCompleteProgress = .98f;
    platform::Ref<platform::Node> gridContainer, closeButtonObject, claimButtonObject;
    std::vector<platform::Ref<ScratchCardItemUI>> winningPrizeItems;
    game::Grant prize;
    bool isBusy = false, isScratched = false;
};

void RegisterScratchCard(Features& features);

} // namespace client
