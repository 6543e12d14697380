#pragma once

#include "platform/core/Time.h"

namespace client {

/// Kinds of prompts that open automatically. Their cooldowns are in `data/templates/pace`.
enum class PromptKind {
    Due,      // has no cooldown; for invitations, tutorials, and things that the player already owns
    News,     // announces something new, such as a feature or an event
    Question, // asks the player, for example, to allow notifications or to rate the app
    Offer,    // offers something that costs money or a video
    Help,     // offers help with the current match, such as more time or a restored streak
    Reward,   // offers a reward that the player has earned; opens at the next start of the game at the latest
    Tip,      // explains something on the board; opens rarely, and never for new players
};

/// Whether a prompt of this kind may open now. If it may not, try again later.
bool MayOpenPrompt(PromptKind kind);
/// Records that a prompt has opened, which starts the cooldowns. `wasAccepted` tells whether the player accepted it.
/// Help that was accepted does not delay further help.
void RecordPrompt(PromptKind kind, bool wasAccepted = true);

/// Whether a prompt has opened automatically within the last minute.
bool HasPromptOpenedRecently();

int MaxNewsBadges();

/// Whether an event may open its dialog automatically now. Only one event a day may do so.
bool MayOpenEventPrompt();
void RecordEventPrompt();
/// Whether `startTime` is less than 3 days ago. Collections and seasons that began earlier are no longer introduced.
bool HasStartedRecently(platform::Time startTime);

} // namespace client
