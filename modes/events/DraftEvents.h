#pragma once

#include "platform/draw/Image.h"
#include "services/social/events/EventManager.h"
#include "state/Commands.h"
#include "ui/ScreenView.h"
#include "ui/widgets/TimeLeftLabel.h"

// A ladder of bosses that is open for some days. Its rules for entering, lives and rewards are not settled, so none is
// offered: this keeps what a player's game notes of one, and shows it.

namespace game {

/// Costs and rewards stay what they are on that day, whatever the player spends later.
PlayerCommand CreateInitDraftStateCommand(std::int64_t eventId);
void AddDraftEventCommands(CommandTable& commands);
const DraftEventState* FindDraftState(const Player& player, std::int64_t eventId);

} // namespace game

namespace client {

/// The one that ends last.
std::optional<EventInstance> FindActiveDraftEvent();

/// A boss of the ladder, from the first.
class DraftEventViewListItem : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Init(const game::DraftEventTuningTier& tier, int tierNum, const game::DraftEventState& state);

private:
    /// The bosses are those of the duel journey, and so is the match.
    void OnPlayClicked();

    platform::Ref<platform::Image> ProfileImage;
    platform::Ref<platform::Text> Name, StageLabel;
    platform::Ref<platform::Node> PlayButton, FrameOn, FrameOff;
};

class DraftEventView : public ScreenView {
public:
    static void Describe(platform::Description& d);
    void OnShowing(bool back) override;

private:
    platform::Task<void> Setup();
    void OnHelpClicked();

    std::vector<platform::Ref<DraftEventViewListItem>> Items;
    platform::Ref<TimeLeftLabel> timeLeftText;
};

struct Features;
void RegisterDraftEvents(Features& features);

} // namespace client
