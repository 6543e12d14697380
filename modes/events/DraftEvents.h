#pragma once

#include "platform/draw/Image.h"
#include "services/social/events/EventManager.h"
#include "state/Commands.h"
#include "ui/ScreenView.h"
#include "ui/widgets/TimeLeftLabel.h"

// Draft events show the bosses of a duel journey as a list. There are no events of this type yet.

namespace game {

/// Stores the event's price and rewards in the player's record. They depend on whether the player has ever bought
/// anything, and must not change if the player buys something during the event.
PlayerCommand CreateInitDraftStateCommand(std::int64_t eventId);
void AddDraftEventCommands(CommandTable& commands);
const DraftEventState* FindDraftState(const Player& player, std::int64_t eventId);

} // namespace game

namespace client {

/// Returns the running draft event that ends last.
std::optional<EventInstance> FindActiveDraftEvent();

/// A row for one boss of the event. `tierNum` is the boss's position, counted from 1.
class DraftEventViewListItem : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Init(const game::DraftEventTuningTier& tier, int tierNum, const game::DraftEventState& state);

private:
    /// Starts the next match of the duel journey.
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
