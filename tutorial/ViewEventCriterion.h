#pragma once

#include "platform/core/Object.h"

#include <functional>

namespace client {

/// Waits for an event that lets a lesson continue, such as a tap on a certain button.
class ViewEventCriterion : public platform::Object {
public:
    /// Calls `onAchieved` once, when the first event occurs that matches the criteria.
    void BeginWatch(game::UXScriptViewEventCriteria criteria, std::function<void()> onAchieved);
    void EndWatch();

private:
    void OnViewEventRaised(const game::ViewEvent& event);

    game::UXScriptViewEventCriteria criteria;
    std::function<void()> onAchieved;
};

} // namespace client

namespace game {

/// Whether the event matches at least one entry of the criteria.
bool Match(const UXScriptViewEventCriteria& criteria, const ViewEvent& event);

} // namespace game
