#pragma once

#include "platform/core/Time.h"

namespace client {
struct Features;
void RegisterSession(Features& features);
} // namespace client

/// A session starts when the game starts or returns to the foreground. The time played is saved once a minute, and when
/// the game goes to the background.
namespace client::SessionManager {

/// Starts a session. Does nothing while no player is loaded.
void StartSession();
/// If a new day has begun, resets the daily counters and returns true.
bool BeginDay();
void OnResume();
void OnSuspend();
/// Stops counting the time played until the next session starts.
void OnRestart();
/// Runs every frame. Once a minute, saves the time played and checks whether a new day has begun.
void Update();
/// Returns the time played that is not saved yet. The game saves it once a minute, so this is not the length of the
/// whole session.
platform::TimeSpan SessionDuration();

} // namespace client::SessionManager
