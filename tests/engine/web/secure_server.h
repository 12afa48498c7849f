/*
 * Runs an https server on a free local port for as long as the object lives. The constructor makes
 * a key and a self-signed certificate, saves the certificate for clients to verify against, and
 * binds the port before it starts the listening thread, so Url is complete when it returns. The
 * destructor stops the server before joining the thread, which would otherwise never end.
 */
#pragma once
#include <httplib.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <cstdio>
#include <filesystem>
#include <string>
#include <thread>

// An https server for tests, with its own certificate.
class SecureServer {
public:
    SecureServer()
    {
        EVP_PKEY* key = EVP_EC_gen("P-256");
        X509* certificate = X509_new();
        // Versions count from zero: 2 means X.509 version 3, which extensions require.
        X509_set_version(certificate, 2);
        ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
        X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
        X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
        X509_set_pubkey(certificate, key);
        X509_NAME* name = X509_get_subject_name(certificate);
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("127.0.0.1"), -1,
                                   -1, 0);
        X509_set_issuer_name(certificate, name);
        // Clients compare an IP address with this extension. It must be added before signing,
        // because the signature covers it.
        X509_EXTENSION* address = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
        X509_add_ext(certificate, address, -1);
        X509_EXTENSION_free(address);
        X509_sign(certificate, key, EVP_sha256());
        CertificateFile =
            (std::filesystem::temp_directory_path() / ("server-" + std::to_string(getpid()) + ".pem")).string();
        if (std::FILE* file = std::fopen(CertificateFile.c_str(), "w")) {
            PEM_write_X509(file, certificate);
            std::fclose(file);
        }
        m_Server = std::make_unique<httplib::SSLServer>(certificate, key);
        m_Server->set_keep_alive_max_count(1); // otherwise stopping it waits for another request
        // The server's TLS context holds its own references.
        X509_free(certificate);
        EVP_PKEY_free(key);
        Url = "https://127.0.0.1:" + std::to_string(m_Server->bind_to_any_port("127.0.0.1"));
        m_Thread = std::thread([this] { m_Server->listen_after_bind(); });
    }
    ~SecureServer()
    {
        m_Server->stop();
        m_Thread.join();
        std::filesystem::remove(CertificateFile);
    }
    httplib::SSLServer* operator->() { return m_Server.get(); }

    std::string Url, CertificateFile;

private:
    std::unique_ptr<httplib::SSLServer> m_Server;
    std::thread m_Thread;
};
