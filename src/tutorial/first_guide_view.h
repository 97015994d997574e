#pragma once
#include "core/pop_page.h"
#include "lobby/lobby_types.h"

namespace cr {

/// Offers a game's lesson before its first table. Either answer is remembered, and eReCallPlayNow tells whoever asked
/// whether to go on to the game. The back key is no answer: it leads to neither, and the offer comes again.
class firstGuide_view : public PopPage {
public:
    /// Not answered yet, or the client ended in the midst of the lesson.
    static bool IsDue(PlayMethodType game);
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void Close() override;

private:
    void OnClickSkipTutorial();  ///< starts the lesson, whatever the name says
    void OnClickClose();
    void ReleaseData();
    PlayMethodType mCurMethodType = PlayMethodType::Null;
};

}  // namespace cr
