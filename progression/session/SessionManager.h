#pragma once

#include "platform/core/Time.h"

namespace client {
struct Features;
void RegisterSession(Features& features);
} // namespace client

/// Opens a session when the game starts or comes back, and banks the time played once a minute and when it leaves.
namespace client::SessionManager {

/// Without a player nothing happens, here and below.
void StartSession();
/// Counts the day and sets back what is counted by it, if it is a new one: at the start, and while the game stays open.
bool BeginDay();
void OnResume();
void OnSuspend();
/// Nothing is banked until the next session.
void OnRestart();
/// Once per frame.
void Update();
/// Since the session began or was last banked.
platform::TimeSpan SessionDuration();

} // namespace client::SessionManager
