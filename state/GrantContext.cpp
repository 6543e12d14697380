#include "state/GrantContext.h"

namespace game {

std::string GrantContext::GetStatString() const {
    switch (grantContextType) {
#define X(name, number)                                                                                                \
    case GrantContextType::name: return #name;
        GRANT_CONTEXT_TYPES(X)
#undef X
    }
    return std::to_string(int(grantContextType));
}

} // namespace game
