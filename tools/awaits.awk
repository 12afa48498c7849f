# Reports each co_await whose expression creates objects with braces, captures or ?:. g++ 12 copies the bytes of such
# objects and destroys them twice, so the game crashes later, elsewhere. Create them on a separate line before it.
FNR == 1 { awaited = "" }
{ sub(/\/\/.*/, "") }
awaited == "" && match($0, /(^|[^A-Za-z0-9_])co_await[^A-Za-z0-9_]/) {
    awaited = substr($0, RSTART)
    line = FNR
    $0 = ""
}
awaited != "" { awaited = awaited " " $0 }
awaited ~ /;/ {
    sub(/;.*/, "", awaited)
    gsub(/(Seconds|NextStep|NextFrame|EndOfFrame) *\{[^{}]*\}/, "", awaited)
    sub(/\) *\{.*/, "", awaited) # what follows an if or while
    if (awaited ~ /[{?]|[^A-Za-z0-9_)\]]\[/) {
        printf "%s:%d: error: make braces, lambdas and ?: before the co_await, not in it\n", FILENAME, line
        isWrong = 1
    }
    awaited = ""
}
END { exit isWrong }
