#pragma once
#include "engine/delegate.h"
#include "engine/node.h"

namespace cr {

/// What goes wrong before there are languages and views: no network, an old application, damaged packs.
class globalTipsNode : public Component {
public:
    enum StaticErrorType { NetError, NeedUpdate, DownloadError };

    static globalTipsNode* Instance() { return sInstance.Get(); }
    static globalTipsNode* Make();

    void ShowNetErrorTips() { SetTipData(NetError); }
    void ShowBigVerTips() { SetTipData(NeedUpdate); }
    void ShowDownloadResErrorTips() { SetTipData(DownloadError); }

    void OnClickQuit();
    void OnClickReconnect();
    void OnClickUpdate();
    void OnClickRepair();

    void OnCreate() override;

private:
    void SetTipData(StaticErrorType type);

    static inline Ref<globalTipsNode> sInstance;
};

}  // namespace cr
