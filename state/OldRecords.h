#pragma once

namespace game {

class Player;

/// Describes how a list or map in the player's record is kept small.
struct GrowingField {
    /// The name of a list or map, such as "Player.wallet". The name of a message, such as "Grant", stands for all lists
    /// and maps in it.
    std::string_view name;
    const char* whyBounded;
    void (*trim)(Player&) = nullptr; ///< removes old entries; null if the field needs no trimming
    /// Takes over data from `previousSave`, which `newSave` replaces. Set only for data that belongs to the account,
    /// such as prizes.
    void (*adoptAccountData)(Player& newSave, const Player& previousSave) = nullptr;
};
std::span<const GrowingField> GrowingFields();

/// Removes old entries from the player's record, which would otherwise grow to megabytes over the years. Runs at
/// start-up and once a day, so commands do not need to limit their lists.
void TrimRecord(Player& player);

/// Adapts `newSave`, which comes from another account, before it replaces `previousSave`. Data that belongs to the
/// account, such as claimed rewards, is taken from `previousSave`.
void AdoptAccountData(Player& newSave, const Player& previousSave);

} // namespace game
