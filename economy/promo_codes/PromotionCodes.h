#pragma once

#include "protocol/Refusal.h"
#include "state/Commands.h"
#include "state/Grants.h"
#include "ui/Features.h"

namespace game {

/// Parses the contents of a code: lines such as "e_resource_coin,50". None if a line has an unknown resource or an
/// amount below 1.
std::optional<GrantList> ReadPromotionContents(const LivePlayer& player, std::string_view contents);

/// Creates a command that gives the player the contents of a code. It fails if the player has already used the code.
PlayerCommand CreateApplyTrustedPromotionCodeCommand(std::string code, const GrantList& grants);
void AddPromotionCodeCommands(CommandTable& commands);

} // namespace game

namespace client {

/// The service's answer to a code. Payload and signature are sent back unchanged with the claim.
struct CheckedPromotion {
    bool Successful = false;
    int ErrorCode = int(game::Refusal::NoAnswer);
    std::string Contents, Payload, PayloadSignature;
};
/// Functions that call the service for promotion codes; the service's client sets them. Without them, every new code
/// fails with NoAnswer.
struct PromotionService {
    static inline platform::Task<CheckedPromotion> (*Check)(std::string code) = nullptr;
    static inline platform::Task<void> (*Claim)(CheckedPromotion checked) = nullptr;
};

struct PromotionOffer {
    bool Successful = false;
    int ErrorCode = 0;
    std::vector<game::Grant> ResourceGrants;
};
/// Checks a code, grants its contents, and then reports to the service that the code was used. If this report is lost,
/// the player keeps the reward, but the service still counts the code as unused.
platform::Task<PromotionOffer> ApplyPromotionCode(std::string code);

void RegisterPromotionCodes(Features& features);

} // namespace client
