file(SHA256 ${FROM} sum)
file(CONFIGURE OUTPUT ${TO} CONTENT "extern const char* const PackCode;\nconst char* const PackCode = \"${sum}\";\n")
