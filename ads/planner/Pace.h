#pragma once

#include "platform/core/Time.h"

namespace client {

/// Kinds of prompts that open automatically, whichever feature they belong to. The `ad_tuning` of each kind's record
/// (`data/templates/pace`) sets the first turn at which they may open, and the cooldowns after the same kind and after
/// any other. Each refusal in a row doubles the cooldown.
enum class PromptKind {
    Due,      // opens without any cooldown: invitations, tutorials, and what the player already owns
    News,     // announces something new, such as a feature or an event
    Question, // asks for notifications, a rating or another match
    Offer,    // offers something for money or a video; also ads
    Help,     // an offer during the player's turn
    Reward,   // offers a pending reward, at the latest at the next start of the game
    Tip,      // explains something on the board; rare, and never for newcomers
};

/// Whether a prompt of this kind may open now. If not, the caller asks again later.
bool MayOpenPrompt(PromptKind kind);
/// Records that a prompt has opened, which starts the cooldowns. `wasAccepted`: the player accepted it.
void RecordPrompt(PromptKind kind, bool wasAccepted = true);

/// Whether a prompt has opened automatically within the last minute.
bool HasPromptOpenedRecently();

/// Returns the maximum number of visible `NewsBadge` components: one on the first day, and one more for each further
/// day of play. For a minute after a prompt has opened automatically, the maximum is one lower.
int MaxNewsBadges();

/// Whether an event may open its dialog automatically: only one event a day does so. The others show a badge, and their
/// dialog when the player opens them.
bool MayOpenEventPrompt();
void RecordEventPrompt();
/// Whether the event began less than 3 days ago, so that it is still announced.
bool HasStartedRecently(platform::Time began);

} // namespace client
