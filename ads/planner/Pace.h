#pragma once

#include "platform/core/Time.h"

namespace client {

/// Kinds of prompts that open automatically. All features use the same kinds. Each kind has a content record in
/// `data/templates/pace`. The record's `ad_tuning` sets from which turn on such prompts may open. It also sets the
/// cooldowns after a prompt of the same kind and after any other prompt. Each consecutive refusal doubles the cooldown.
enum class PromptKind {
    Due,      // has no cooldown; for invitations, tutorials, and things that the player already owns
    News,     // announces something new, such as a feature or an event
    Question, // asks for notifications, a rating or another match
    Offer,    // offers something that costs money or a video; also used for ads
    Help,     // offers help with the current match, such as more time or a restored streak
    Reward,   // offers a reward that the player has earned; opens at the next start of the game at the latest
    Tip,      // explains something on the board; opens rarely, and never for new players
};

/// Whether a prompt of this kind may open now. If it may not, try again later.
bool MayOpenPrompt(PromptKind kind);
/// Records that a prompt has opened, which starts the cooldowns. `wasAccepted` tells whether the player accepted it.
void RecordPrompt(PromptKind kind, bool wasAccepted = true);

/// Whether a prompt has opened automatically within the last minute.
bool HasPromptOpenedRecently();

/// Returns how many `NewsBadge` components may be visible at the same time. This is the number of recent days on which
/// the player has played, including today. For a minute after a prompt has opened automatically, it is one less.
int MaxNewsBadges();

/// Only one event a day may open its dialog automatically.
bool MayOpenEventPrompt();
void RecordEventPrompt();
/// Whether the event began less than 3 days ago. Only such events are announced.
bool HasStartedRecently(platform::Time startTime);

} // namespace client
