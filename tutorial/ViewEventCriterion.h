#pragma once

#include "platform/core/Object.h"

#include <functional>

namespace client {

/// Waits for something to happen on screen, on which a tutorial goes on.
class ViewEventCriterion : public platform::Object {
public:
    /// Calls back once, when an event fits.
    void BeginWatch(game::UXScriptViewEventCriteria criteria, std::function<void()> onAchieved);
    void EndWatch();

private:
    void OnViewEventRaised(const game::ViewEvent& event);

    game::UXScriptViewEventCriteria criteria;
    std::function<void()> onAchieved;
};

} // namespace client

namespace game {

/// Whether one of the entries means such an event.
bool Match(const UXScriptViewEventCriteria& criteria, const ViewEvent& event);

} // namespace game
