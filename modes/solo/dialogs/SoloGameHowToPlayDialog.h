#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Which times earn stars on boards of each size, and what the stars bring.
class SoloGameHowToPlayDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    struct DifficultyUi {
        platform::Ref<platform::Text> TwoStarTimeLabel, ThreeStarTimeLabel;
        std::vector<platform::Ref<platform::Text>> LeagueCupAmounts; // for one star, for two, for three
        static void Describe(platform::Description& d) {
            d.Bind<&DifficultyUi::TwoStarTimeLabel, &DifficultyUi::ThreeStarTimeLabel>();
            d.Optional<&DifficultyUi::LeagueCupAmounts>();
        }
    };

    void Show() override;
    /// Whether the content says how long such a board may take.
    bool Render(const DifficultyUi& ui, const std::string& difficulty);

    platform::Ref<StateSwitch> MetaSwitch;
    DifficultyUi EasyDifficulty, MediumDifficulty, HardDifficulty;
};

} // namespace client
