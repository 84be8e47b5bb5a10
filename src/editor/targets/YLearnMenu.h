#pragma once

#include "adapter/YParameterToEditContainer.h"

#include <functional>

class YControl;
class YMenu;

// The menu that lets a modulator or a multiparameter learn its targets. A panel has one for all its buttons.
class YLearnMenu : public YEventTarget {
public:
    static constexpr int64_t kFirstExtraId = 2;

    // More rows, with identifiers from `kFirstExtraId` on.
    struct Extras {
        std::function<void(YMenu& menu)> addItems;
        std::function<void(int64_t id)> perform;
    };

    YLearnMenu();
    ~YLearnMenu() override;

    // While the learner learns, it ends that instead.
    template <typename Target>
    void Show(YParameterToEditContainer<Target>& learner, YControl& sender, Extras extras = {})
    {
        if (learner.IsLearning()) {
            learner.FinishLearn();
        } else {
            Open([&learner](YLearn learn) { learner.StartLearn(learn); }, sender, std::move(extras));
        }
    }

    void Close(); // without a choice

private:
    void Open(std::function<void(YLearn)> start, YControl& sender, Extras extras);
    void OnMenuClose();

    std::function<void(YLearn)> startLearn;
    std::function<void(int64_t)> performExtra;
    std::unique_ptr<YMenu> menu;
};
