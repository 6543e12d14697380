#include "content/EntityTemplateIndex.h"

namespace game {

std::string IndexKey(EntityTag tag) {
    switch (tag) {
    case ResourceWithIV: return "ResourceWithIv";
    case IAP: return "Iap";
    case UXScript: return "Uxscript";
    case LTO: return "Lto";
    default: return EntityTag_Name(tag);
    }
}

} // namespace game
