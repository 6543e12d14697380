#pragma once

#include "platform/scene/Node.h"
#include "state/experiments/ExperimentManager.h"

namespace client {

/// A value of a screen that depends on the variant of an experiment:
/// `ExperimentField<int> columns{.control = 2, .fieldVariants = {{"shop_ux_v3", 1, 3}}};`
template <class T> struct ExperimentField {
    struct FieldVariant {
        std::string experimentName;
        int variant = 0; // 0 includes players outside the experiment
        T field{};
    };

    T control{};
    std::vector<FieldVariant> fieldVariants; // the first match for the current player wins

    const T& Get() const {
        for (const FieldVariant& entry : fieldVariants)
            if (GetExperimentVariant(ExperimentName(entry.experimentName)) == entry.variant) return entry.field;
        return control;
    }
};

/// One of several nodes of a screen, of which only the chosen one is shown. `T` is the component that the screen works
/// with.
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
