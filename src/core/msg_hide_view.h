#pragma once
#include <map>
#include <mutex>
#include <string>
#include <string_view>

#include "engine/node.h"

namespace cr {

class Image;
class Text;

/// Covers the screen while any named request waits. Short waits only keep the touches away; after half a second it
/// darkens and shows a spinner with a tip.
class MsgHideView : public Component {
public:
    /// Once, before the first request.
    static void Create();
    /// Any thread. A request left on stops counting after 15 seconds; info says to the reader what waits.
    static void SetShow(std::string_view id, std::string_view info, bool Needshow);
    static bool IsShowing();

    void OnCreate() override;
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    void Show(bool on);
    void ShowAll();
    void HideAll();

    Ref<Node> mView, mTopImg;
    Ref<Image> mBack;
    Ref<Text> mTips;

    static inline std::mutex multiOb;
    static inline std::map<std::string, double, std::less<>> mHideControl;  ///< what waits, and since when
    static inline Ref<MsgHideView> mInstance;
};

}  // namespace cr
