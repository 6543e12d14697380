#pragma once

namespace game {

class Player;

/// Whatever grows in the record with each match, day or person has its bound here: who plays for years would send
/// megabytes each time he is saved. Once per start and day, so that no command has to count.
void ForgetOldRecords(Player& player);

} // namespace game
