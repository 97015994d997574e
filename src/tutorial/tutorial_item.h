#pragma once
#include <memory>

#include "core/msg_mgr.h"
#include "tutorial/novice_guide_view.h"
#include "tutorial/step_data.h"

namespace cr {

/// One step while it runs. It waits for its trigger, shows its words, and arms what the player must do; whoever sees
/// that done advances the lesson. Whatever it calls may end the lesson.
class tutorialItem : public IMsg, public Tracked {
public:
    /// None for a kind that there isn't.
    static std::shared_ptr<tutorialItem> Make(const GuideLocalData& step, noviceGuide_view* view);
    tutorialItem(const GuideLocalData& step, noviceGuide_view* view) : itemData(step), noviceGuideView(view) {}

    virtual void Begin();
    virtual void Keep();
    virtual void End();
    void Clear();  ///< the lesson ends here
    /// False while it waits for its trigger: nothing was asked of the player yet.
    bool CanEnd() const;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

protected:
    enum ePlace { eTable, eOpenPile };
    static Node* FindCard(const std::string& text, ePlace place = eTable);  ///< none, with a line in the log
    static Node* FindObject(const std::string& path);

    const GuideLocalData itemData;
    const Ref<noviceGuide_view> noviceGuideView;

private:
    void StopWaiting();
    void Light();
    void Unlight();
    std::vector<Ref<Node>> operObjList;  ///< bright while all else is dark
    bool mIsKept = false, mIsDark = false;
};

}  // namespace cr
