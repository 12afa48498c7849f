# Finds loops over a member list whose body calls hooks or handlers: these may change the list. CallEach allows it.
# The body is what is indented deeper, as clang-format writes it.
FNR == 1 { line = 0 }
{ match($0, /[^ ]/) }
line && RSTART > 0 && RSTART <= indent && $0 !~ /^ *{$/ { line = 0 }
!line && /for \(.*(m_[A-Z]|Children\(\)|Components\(\))/ { line = FNR; indent = RSTART }
line && /TryCall\(.*(Hook{|Caller,|[.>]On[A-Z])/ {
    printf "%s:%d: error: a hook may change this list, use CallEach\n", FILENAME, line
    isWrong = 1
    line = 0
}
END { exit isWrong }
