#pragma once

#include "modes/leagues/LeagueBoosterTier.h"
#include "ui/BaseDialog.h"

namespace client {

/// Lists all boosters, the weakest first.
class LeagueBoosterDialog : public AnswerDialog<bool> {
public:
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void Render();

    std::vector<platform::Ref<LeagueBoosterTier>> Tiers;
};

} // namespace client
