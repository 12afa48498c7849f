void main() { Fragment = texture(_MainTex, Uv); }
