#pragma once

#include "platform/core/Time.h"

namespace client {
struct Features;
void RegisterSession(Features& features);
} // namespace client

/// Starts a session when the game starts or returns to the foreground. Saves the play time once a minute, and when the
/// game leaves the foreground.
namespace client::SessionManager {

/// Does nothing without a player, like the functions below.
void StartSession();
/// Starts a new day if there is one; returns whether it did. Called at the start, and while the game stays open.
bool BeginDay();
void OnResume();
void OnSuspend();
/// Stops counting play time until the next session.
void OnRestart();
/// Runs every frame.
void Update();
/// Returns the time since the session began, or since the play time was last saved.
platform::TimeSpan SessionDuration();

} // namespace client::SessionManager
