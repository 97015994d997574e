#pragma once
#include <array>
#include <deque>
#include <functional>
#include <mutex>
#include <string>

#include "core/singleton.h"
#include "engine/log.h"

namespace cr {

/// Writes every log line into a file a day, in "/Log/" of the data folder, and sends them in when asked, or once a run
/// after an exception. Days and times are those of UTC+8. Logs leave the device: what looks like a credential is
/// struck out, but log none. When the program dies, the place and the latest lines go into "crash" beside the days, and
/// the next start sends that in.
class CustomDebugWriter : public Singleton<CustomDebugWriter> {
public:
    void LogCallBack(std::string_view condition, std::string_view stackTrace, eLogLevel type);  ///< any thread
    void DelatePreLogFile();  ///< those of more than five days ago

    /// A day's files, as the lobby server asks: date is yyyyMMdd.
    void UploadLogFile(const std::string& roleId, const std::string& date);
    void SendFile(const std::string& fileName);

    /// Names the files; letters, digits and "-" count. Empty: nobody is logged in.
    void SetRoleId(std::string_view roleId);
    /// Where uploads go: "http://host", there to port 18091 unless it names another. Without it nothing is sent.
    void SetServer(std::string_view address);

    void Flush();
    void WriteCrash(int signal);  ///< from the handler of that signal: allocates nothing

    void Init() override;
    void ReleaseIns() override {}
    ~CustomDebugWriter() override;

private:
    friend Singleton;
    CustomDebugWriter() = default;
    int64_t GetBeiJingTime() const;  ///< seconds
    std::string FileName(const std::string& roleId, std::string_view date) const;
    bool Write();
    void ForLatest(auto f) const;
    std::string RingName() const;
    void UploadRing();
    void UploadCrash();
    /// file: goes once the server has answered.
    void Upload(std::string name, std::string bytes, std::string file = {});

    std::mutex writeSynchro;        ///< over everything below
    std::deque<std::string> mLogs;  ///< not yet in the file
    std::array<std::string, 60> mErrorUpdateLogs;
    int mErrorIdx = -1;
    bool isWriteError = false, mWarned = false;
    int64_t mNowTime = 0;    ///< of the last writing
    int64_t mRetryTime = 0;  ///< after a failed one
    std::string mRoleId = "000";

    std::string mSaveDir, mServer;
    std::function<int64_t()> mUtcMillis;
    std::string mCrashFile;
    LogSink mBefore = nullptr;
};

}  // namespace cr
