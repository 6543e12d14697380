#pragma once

#include "platform/core/Object.h"

#include <functional>

namespace client {

/// Waits for the view event that advances a lesson.
class ViewEventCriterion : public platform::Object {
public:
    /// Calls `onAchieved` once, on the first event that matches.
    void BeginWatch(game::UXScriptViewEventCriteria criteria, std::function<void()> onAchieved);
    void EndWatch();

private:
    void OnViewEventRaised(const game::ViewEvent& event);

    game::UXScriptViewEventCriteria criteria;
    std::function<void()> onAchieved;
};

} // namespace client

namespace game {

/// Whether the event matches one of the entries.
bool Match(const UXScriptViewEventCriteria& criteria, const ViewEvent& event);

} // namespace game
