#pragma once
#include "rummy/table/game_view.h"

namespace cr {

/// What is printed on the felt in the middle of a table, below everything else that lies there. Unseen until it is
/// shown.
class CenterPanel : public IGameViewFunctionModel, public IGameCenter {
public:
    void Init(game_view& view) override;
    void Close() override {}
    void InitCenter(game_view& view) override;
    void Show() override;
    void Hide() override;
    Node* GetPrint() const override { return mPanel.Get(); }

protected:
    CenterPanel(const char* name, float fade) : mName(name), mFade(fade) {}
    virtual void Fill(Node* panel) = 0;  ///< what it says now
    void FacePlayer();                   ///< from now on it stands on the felt, upright

private:
    void Fade(float alpha);

    const char* const mName;
    const float mFade;  ///< seconds
    Ref<Node> mPanel;
};

}  // namespace cr
