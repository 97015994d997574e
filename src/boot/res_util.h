#pragma once
#include <string>

namespace cr {

/// Set at start: by the build (CONTENT_SERVER, LOG_SERVER, STORE_PAGE) and the program's options.
struct BootSettings {
    /// Where version file, packs and maintenance text are published.
    std::string mContentServer = "http://127.0.0.1:18090/resources/cdn_publish/release/";
    std::string mLogServer;       ///< where logs are sent in; empty: nowhere
    std::string mPackagedFolder;  ///< what the installed application brings along: version file, and packs in "Android"
    std::string mStorePage;       ///< where a new program is to be had; empty: nowhere that is known
    std::string mPackageName = "com.cardroom.client";
    std::string mAttributionId;  ///< of the application, at the service that counts where players come from
    /// The servers' RSA key for the device check:
    /// <RSAKeyValue><Modulus>…</Modulus><Exponent>…</Exponent></RSAKeyValue>. Empty: that of the application,
    /// "resources/deviceVerify.txt".
    std::string mVerifyKey;
    static BootSettings& Get();
};

/// Where packs and their version file lie, and what they are called.
struct ResUtil {
    static constexpr const char* updateLaunchKey = "updateLaunch";
    static constexpr const char* unzipKeyNew = "unzipKeyNew";

    static constexpr const char* versionName_1 = "version_1.txt";
    static constexpr const char* configBundleName = "config_bundle";  ///< texts and tables
    static constexpr const char* resBundleName = "res_bundle";        ///< all else
    static constexpr const char* delBundleName = "mainlogic_bundle";  ///< kept up to date, never loaded
    static constexpr const char* sceneBundleName = "scene_bundle";
    static constexpr const char* DependenceBundleName = "Android";  ///< the list of the others

    static std::string dataFolder();               ///< the engine's
    static std::string bundleReadPath();           ///< of the packs in use
    static std::string versionFileReadPath();      ///< the state that they are in
    static std::string androidBundleExportPath();  ///< of the packs that came with the application
    static std::string versionFileExportPath();

    /// The content server's address of a file. Empty, with a log line, unless it leads over TLS or to this very
    /// machine.
    static std::string remoteUrl(const std::string& file);
};

}  // namespace cr
