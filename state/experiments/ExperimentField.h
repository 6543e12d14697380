#pragma once

#include "platform/scene/Node.h"
#include "state/experiments/ExperimentManager.h"

namespace client {

/// A value that depends on the player's variant of an experiment. This one is 3 in variant 1 of "shop_ux_v3", otherwise
/// 2: `ExperimentField<int> columns{.control = 2, .fieldVariants = {{"shop_ux_v3", 1, 3}}};`
template <class T> struct ExperimentField {
    struct FieldVariant {
        std::string experimentName;
        int variant = 0; // players who are not in the experiment have variant 0
        T field{};
    };

    T control{};
    /// `Get` returns the first entry that matches the player's variant, or `control` if there is none.
    std::vector<FieldVariant> fieldVariants;

    const T& Get() const {
        for (const FieldVariant& entry : fieldVariants)
            if (GetExperimentVariant(ExperimentName(entry.experimentName)) == entry.variant) return entry.field;
        return control;
    }
};

/// Nodes of a screen, one for each variant of an experiment. SetActive shows the node for the player's variant, and
/// hides the others.
template <class T> struct ExperimentObjectField : ExperimentField<platform::Ref<platform::Node>> {
    void SetActive() const {
        Show(this->control, false);
        for (const auto& entry : this->fieldVariants) Show(entry.field, false);
        Show(this->Get(), true);
    }
    T* GetC() const {
        const auto& chosen = this->Get();
        return chosen ? chosen->template Get<T>() : nullptr;
    }

private:
    static void Show(const platform::Ref<platform::Node>& node, bool shown) {
        if (node) node->SetActive(shown);
    }
};

} // namespace client
