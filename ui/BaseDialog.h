#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Description.h"

namespace client {

/// The parameters of a dialog. Dialogs that need more parameters derive their own class from this one.
struct BaseDialogParams {
    static constexpr int TOP_LAYER = -1;

    virtual ~BaseDialogParams() = default;
    /// Called if the dialog cannot be shown. Dialogs with an answer then return the default answer to the caller.
    virtual void Abandon() {}

    std::string AssetName; // path of the dialog's layout, such as "UI/Dialogs/AlertDialog"
    int DialogLayer = TOP_LAYER;
    std::function<void()> OnShown;
    /// Callbacks for when the dialog is closed; more can be added while it is open.
    std::vector<std::function<void()>> OnClosed;
    bool IsSystemDialog = false; // shown above everything else
    bool PlayCloseSound = true;
};

/// The root component of every dialog's layout. UIManager shows it; closing destroys it.
class BaseDialog : public platform::Component {
public:
    void PrepareShow(std::shared_ptr<BaseDialogParams> parameters);
    const BaseDialogParams& BaseParameters() const { return *baseParameters; }

    virtual void OnEscapePressed() { Close(); }
    virtual void Close();

    static void Describe(platform::Description& d);

protected:
    /// Fills the dialog with the content of its parameters. Called when the dialog opens.
    virtual void Show() {}
    bool IsPrepared() const { return baseParameters != nullptr; }
    /// Disables the dialog until it gets its parameters, so that no frame runs without them.
    void OnCreated() override;
    template <class Params> Params& ParametersAs() const {
        if (!baseParameters) throw std::logic_error("the dialog has no parameters, since it was not shown yet");
        return dynamic_cast<Params&>(*baseParameters);
    }

private:
    std::shared_ptr<BaseDialogParams> baseParameters;
    bool isClosing = false;
    /// The part of the dialog that grows when the dialog opens, and shrinks when it closes.
    platform::Ref<platform::Node> panel;
};

/// Parameters of a dialog that returns an answer.
template <class Answer> struct AnswerDialogParams : BaseDialogParams {
    platform::Promise<Answer> promise;
    void Abandon() override { promise.Resolve(Answer{}); }
    /// Resolves the promise with the default answer if the dialog was never shown or was destroyed without an answer.
    ~AnswerDialogParams() override { promise.Resolve(Answer{}); }
};

/// Parameters of a dialog that returns an answer and shows one object, its subject, such as an offer.
template <class Answer, class Subject> struct SubjectDialogParams : AnswerDialogParams<Answer> {
    Subject subject;
};

/// A dialog that returns exactly one answer, however it is closed. Its buttons store the answer in `answer`; without a
/// button press the default answer is returned.
template <class Answer> class AnswerDialog : public BaseDialog {
public:
    void Close() override {
        BaseDialog::Close();
        ResolveAnswer();
    }

protected:
    void CloseWith(Answer value) {
        answer = std::move(value);
        Close();
    }
    /// Returns the subject of the dialog: `const auto& offer = GetSubject<StreakOffer>();`
    template <class Subject> const Subject& GetSubject() const {
        return ParametersAs<SubjectDialogParams<Answer, Subject>>().subject;
    }

    Answer answer{};

private:
    void OnDestroyed() override { ResolveAnswer(); }
    void ResolveAnswer() {
        if (IsPrepared()) ParametersAs<AnswerDialogParams<Answer>>().promise.Resolve(answer);
    }
};

/// Asks the UI manager to show a dialog.
void ShowDialog(std::shared_ptr<BaseDialogParams> parameters);
/// Shows a dialog and waits for its answer.
template <class Params> auto ShowForAnswer(std::shared_ptr<Params> parameters) {
    auto answer = parameters->promise.Wait();
    ShowDialog(std::move(parameters));
    return answer;
}
/// Shows a dialog without parameters: `return ShowForAnswer<bool>("UI/Dialogs/TeaBreakDialog");`
template <class Answer> platform::Task<Answer> ShowForAnswer(const char* layout) {
    auto parameters = std::make_shared<AnswerDialogParams<Answer>>();
    parameters->AssetName = layout;
    return ShowForAnswer(std::move(parameters));
}
/// Shows a dialog for one object, its subject, and waits for the answer.
template <class Answer, class Subject> platform::Task<Answer> ShowForAnswer(const char* layout, Subject subject) {
    auto parameters = std::make_shared<SubjectDialogParams<Answer, Subject>>();
    parameters->AssetName = layout;
    parameters->subject = std::move(subject);
    return ShowForAnswer(std::move(parameters));
}

} // namespace client
