#pragma once

#include "backend/Api.h"

namespace backend {

/// Whether the event has matches of its own, and is running. False if there is no event with this id.
bool IsMatchEventRunning(const ServiceContext& context, Id event);
/// Deletes the caller's data of events that ended long ago or no longer exist.
void DeleteOldEvents(const Call& call);
/// Adds the events, campaigns and leaderboards that clients load at start.
void DescribeEvents(const Call& call, json::object& answer);

void AddEventActions(Actions& actions);

} // namespace backend
